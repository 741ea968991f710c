#include "abilities/bonus/screens/BonusAbilityItemWidget.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/ICardLedger.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void BonusAbilityItemWidget::Initialize(IContext& context)
{
    m_BonusAbilityService = context.Services().Get<BonusAbilityService>();
    m_MainButton->SetListener({this, &BonusAbilityItemWidget::SelectItem});
}

void BonusAbilityItemWidget::SetBonusAbility(const BonusAbilitySetting& card)
{
    m_SelectedBonusAbility = card;
    ShowRarity(m_RarityBlocks, card.ItemRarity);
    eng::detach(LoadSprite(m_Icon, card.MainIcon));
    const int tier = card.GetUpgradeTier(Context());
    if (m_ItemName)
        m_ItemName->SetText(card.GetCardDisplayName(tier));
    if (m_Effect)
        m_Effect->SetText(GetEffect(card));
    const int count = m_BonusAbilityService ? m_BonusAbilityService->GetTakenCount(card) : 0;
    if (m_Count)
        m_Count->SetText(count > 1 ? std::to_string(count) : "");
}

std::string BonusAbilityItemWidget::GetEffect(const BonusAbilitySetting& card) const
{
    const std::string text = card.GetEffectText(card.GetUpgradeTier(Context()));
    const auto* ledger = Context().Services().Get<ICardLedger>();
    if (!ledger)
        return text;
    const std::string deeds = ledger->GetDeeds(card);
    return text + ledger->GetFigures(card)
        + (deeds.empty() ? "" : "\n" + m_DeedsText.GetTranslationFormatted(deeds));
}

void BonusAbilityItemWidget::SelectItem()
{
    OpenBonusDetails(Context(), m_SelectedBonusAbility);
}

} // namespace Corvane
