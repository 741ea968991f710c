#include "cards/screens/UnitCardWidget.h"

#include "cards/CardService.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

void UnitCardWidget::SetCard(const UnitSettingId& unit)
{
    object().setName(unit->GetName()); // whoever leads the player finds it so
    m_BasicCardWidget->SetCard(unit);
    Refresh();
}

void UnitCardWidget::Refresh()
{
    auto& cardService = Service<CardService>();
    const UnitSettingId& unit = m_BasicCardWidget->GetCard();
    const UnitInventoryItem& card = *cardService.GetCard(unit);
    const UpgradePriceData* price = unit->GetPriceData(card.GetLevel());
    const bool rises = card.IsUnlocked() && price && !unit->ReachedMaxLevel(card.GetLevel());
    m_BasicCardWidget->SetCard(unit);
    m_LevelGroup->setActive(card.IsUnlocked());
    const bool takesPieces = rises && price->PuzzleRequired > 0;
    m_PuzzleProgress->object().setActive(takesPieces);
    if (takesPieces)
        m_PuzzleProgress->SetPieces(card.GetCount(), price->PuzzleRequired);
    m_LevelUpGroup->setActive(rises && cardService.CanLevelUp(card.ItemUID()));
    m_Equipped->setActive(cardService.IsEquipped(card.ItemUID()));
    m_LockedText->SetText(unit->m_LockedText.GetTranslationFormatted(unit->m_UnlockLevel));
}

} // namespace Corvane
