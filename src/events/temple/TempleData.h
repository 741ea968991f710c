#pragma once

#include "core/Count.h"
#include "core/Deadline.h"
#include "events/temple/BlessingSettings.h"
#include "userdata/DataModule.h"

namespace Corvane {

ENUMERATION(BlessingState, Empty, Active, Expired, Ready)

/// One altar, and what the player made of its offer.
struct DailyBlessingSlot {
    DESCRIBED(DailyBlessingSlot)
    FIELD(BlessingState, State) = BlessingState::Empty;
    FIELD(DailyBlessingId, m_BlessingId);
    FIELD(Deadline, m_EndTime); // UTC, while it's active
    FIELD(Count, RefreshCount) = 0; // that the player has paid for since the last new offers
    FIELD(bool, ShouldRefresh) = false; // as soon as it isn't active
    FIELD(bool, IsByLateClock) = false; // its end; the clock may have stood still while the game was closed
};

class TempleData final : public DataModule {
    DESCRIBED(TempleData, DataModule)
public:
    FIELD(std::vector<DailyBlessingSlot>, Slots);
    FIELD(Deadline, m_AutomaticRefreshEndTime); // UTC: new offers
    FIELD(Deadline, m_WeeklyRotationEndTime); // UTC: of the period that the player has seen
    FIELD(bool, HasNewOffers) = false; // that the player hasn't looked at
    FIELD(bool, HasNewPeriod) = false;

    SavedSlot Slot() const override { return {"TempleData", 1}; }
};

} // namespace Corvane
