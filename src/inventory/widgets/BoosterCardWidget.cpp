/*
 * Shows how the pieces just won fill the bar of a unit's card. SetItem works out the numbers and
 * hides both groups, and PlayCount then reveals the bar and runs ShowPieces from none of the won
 * pieces to all of them. SetItem has to come first, as PlayCount uses what it stored.
 */
#include "inventory/widgets/BoosterCardWidget.h"

#include "cards/ICardService.h"
#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

void BoosterCardWidget::SetItem(const InventoryItemCreateData& item, const ICardService& cards)
{
    eng::tween::kill(*this); // it may still count the pieces from before
    const auto* unit = dynamic_cast<const BaseUnitSetting*>(item.Sid.GetSettings());
    const UnitInventoryItem* card = unit ? cards.GetCard(UnitSettingId(unit->GetGuid())) : nullptr;
    const bool rises = card && !unit->ReachedMaxLevel(card->GetLevel());
    const UpgradePriceData* price = rises ? unit->GetPriceData(card->GetLevel()) : nullptr;
    // Stays 0 for an item that is no unit, a missing card or one at its highest level. PlayCount
    // then stops, which also keeps ShowPieces from dividing by 0.
    m_Needed = price ? price->PuzzleRequired : 0;
    m_CanRise = price && cards.CanLevelUp(card->ItemUID());
    m_Won = item.Count;
    // The card's count includes the win already: 12 pieces with 5 won were 7 before. The floor of
    // 0 covers a count smaller than the win.
    m_Before = card ? std::max(card->GetCount() - m_Won, 0) : 0;
    m_ProgressGroup->setActive(false);
    m_UpgradeAvailableGroup->setActive(false);
}

void BoosterCardWidget::ShowPieces(float won)
{
    const float pieces = static_cast<float>(m_Before) + won;
    m_ProgressText->SetText(eng::format("{0}/{1}", eng::cut<int>(pieces), m_Needed));
    m_ProgressBar->SetProgress(pieces / static_cast<float>(m_Needed));
    // This runs at each step of the count, so the group being on already keeps the punch and the
    // sound from repeating.
    if (!m_CanRise || pieces < static_cast<float>(m_Needed) || m_UpgradeAvailableGroup->isOn())
        return;
    m_UpgradeAvailableGroup->setActive(true);
    eng::tween::punchScale(*m_UpgradeAvailableGroup, eng::Vec3(0.5f), 0.3).on(eng::Clock::Real);
    ISoundService::PlayNow(m_UpgradeAvailableSound, SoundOf::Interface);
}

void BoosterCardWidget::PlayCount()
{
    constexpr double RevealSeconds = 0.5, CountSeconds = 2;
    if (m_Needed <= 0)
        return;
    m_ProgressGroup->setActive(true);
    // Draws the old state at once, since the count waits for its delay.
    ShowPieces(0);
    eng::tween::value(0.f, static_cast<float>(m_Won), CountSeconds, [this](float won) { ShowPieces(won); })
        .delay(RevealSeconds)
        .ease(eng::Ease::Linear)
        .on(eng::Clock::Real)
        .bindTo(*this);
}

} // namespace Corvane
