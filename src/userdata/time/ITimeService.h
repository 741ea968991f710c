#pragma once

#include "core/Locatable.h"
#include "engine/data/DateTime.h"
#include "engine/objects/Callback.h"
#include "engine/types/Described.h"

#include <string>

namespace Corvane {

ENUMERATION(TimeZoneType, Local, Utc, Pst)

/// The game's one clock. It follows a trusted server time, so that turning the device's clock moves nothing.
class ITimeService : public virtual Locatable {
public:
    virtual eng::DateTime UtcNow() const = 0;
    virtual eng::TimeSpan TimeZoneOffset() const = 0;
    virtual eng::TimeSpan TimeSinceStartUp() const = 0;
    virtual eng::DateTime FirstStartTimeUtc() const = 0;
    /// Offers a newer server time; the clock never goes back.
    virtual void SetServerTimeUtc(eng::DateTime serverTimeUtc) = 0;
    /// A duration for display; seconds only below that many in all.
    virtual std::string GetLocalizedTime(
        eng::TimeSpan timeSpan, bool useSeconds = true, int addSecondsUnder = 600) const
        = 0;

    /// A start without a net goes on from where the game was closed; once a server answers, the clock jumps
    /// on by that much. What was bought meanwhile hasn't used it up.
    eng::Notice<eng::TimeSpan> CaughtUp;

    eng::DateTime Now() const { return UtcNow() + TimeZoneOffset(); }
    eng::DateTime PstNow() const { return eng::toPacificStandard(UtcNow()); }
    eng::DateTime GetTime(TimeZoneType zone) const
    {
        return zone == TimeZoneType::Local ? Now() : zone == TimeZoneType::Pst ? PstNow() : UtcNow();
    }
};

} // namespace Corvane
