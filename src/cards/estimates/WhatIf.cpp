#include "cards/estimates/WhatIf.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/bonus/BonusAbilityAttributes.h"

namespace Corvane {

WhatIf::WhatIf(IContext& context)
    : m_Context(context)
{
    m_Cards.SetContext(context);
}

WhatIf::~WhatIf()
{
    m_Cards.Clear();
    for (const AttributeProvider& bonus : m_Bonuses)
        m_Context.Service<AttributeSystemService>().UnRegisterProvider(bonus);
}

void WhatIf::Add(const AttributeProvider& bonus)
{
    if (bonus.Group().IsValid())
        m_Context.Service<AttributeSystemService>().RegisterProvider(m_Bonuses.emplace_back(bonus));
}

void WhatIf::Add(const BasicAttributeProviderSetting& setting, int level, double times)
{
    AttributeProvider bonus;
    bonus.Initialize(setting.AttributeGroupId);
    for (const ItemAttribute& attribute : setting.Attributes)
        bonus.AddPower(*attribute.Sid, times * attribute.Sid->GeneratePower(level, attribute.V));
    Add(bonus);
}

void WhatIf::Take(const BonusAbilityAttributes& card)
{
    m_Cards.Add(card, card.GetUpgradeTier(m_Context));
}

} // namespace Corvane
