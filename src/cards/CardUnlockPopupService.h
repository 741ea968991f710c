#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"
#include "core/Lifecycle.h"
#include "framework/UsesContext.h"

namespace Corvane {

/// Tells the player of new cards, one after the other: those that a unit's new level opens, and the unit
/// itself when it joins.
class CardUnlockPopupService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext&) override;

    /// The card of a unit that has just joined, for who presents it instead. None: it was here before.
    const BonusAbilitySetting* TakeNewUnit(const UnitSettingId& unit);

private:
    struct PendingCard {
        BonusAbilitySettingId Card;
        bool WaitsForHub = false; // who joins in the middle of something is presented after it
    };

    void OnUnitUpgraded(const ItemSettingsID& unit);
    void OnUnitUnlocked(const ItemSettingsID& unit);
    void Announce(PendingCard card);
    eng::Task<> ShowPendingCards();
    bool CanShow(const PendingCard& card) const;

    std::vector<PendingCard> m_PendingCards;
    bool m_IsShowing = false;
};

} // namespace Corvane
