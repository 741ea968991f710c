#include "cards/gems/GemInfoWidget.h"

#include "cards/CharacterInventoryService.h"
#include "cards/GemTexts.h"
#include "cards/IUpgradeAdvisor.h"
#include "engine/text/Texts.h"
#include "inventory/items/GemInventory.h"

namespace Corvane {

void GemInfoWidget::SetGem(int uid) const
{
    const GemInventoryItem* gem = Service<CharacterInventoryService>().GetGem(uid);
    if (!gem)
        return;
    m_Gem->SetGem(uid);
    m_GemName->SetText(GetGemName(Context(), *gem));
    std::string description = gem->GetSettings<GemSetting>()->GetFullDescription(gem->GetRarity()),
                gain
        = eng::format(eng::translate("GEM_ADDS_POWER"), CharacterInventoryService::GetScore(*gem));
    if (const std::string comes = Service<IUpgradeAdvisor>().DescribeGem(uid); !comes.empty())
        gain += " · " + comes; // of both
    if (m_Gain)
        m_Gain->SetText(gain);
    else
        description += "\n" + gain;
    m_Description->SetText(description);
}

} // namespace Corvane
