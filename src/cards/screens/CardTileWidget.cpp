#include "cards/screens/CardTileWidget.h"

#include "cards/CardUpgradeService.h"

namespace Corvane {

void CardTileWidget::Initialize(IContext&)
{
    m_CardButton->SetListener({this, &CardTileWidget::OnClicked});
}

void CardTileWidget::SetCard(const BonusAbilitySetting& card)
{
    m_Setting = card;
    m_Card->SetCard(card);
    const bool isUnlocked = Service<CardUpgradeService>().IsUnlocked(card);
    m_LockedGroup->setActive(!isUnlocked);
    if (!isUnlocked)
        m_UnlockText->SetText(m_UnlockAtText.GetTranslationFormatted(
            card.GetUnit()->GetItemName(), CardUpgradeService::GetRequiredLevel(card)));
}

} // namespace Corvane
