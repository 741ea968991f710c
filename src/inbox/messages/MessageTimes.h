#pragma once

#include "framework/Condition.h"
#include "framework/ITimeCondition.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Between two dates of one clock, the second one excluded. As all times of messages, its window is in UTC.
class MessagePublicationTimeCondition final : public Condition, public ITimeCondition {
    DESCRIBED(MessagePublicationTimeCondition, Condition)
public:
    FIELD(eng::DateTime, ReleaseDate);
    FIELD(eng::DateTime, EndDate);
    FIELD(TimeZoneType, TimeZone) = TimeZoneType::Utc;

    bool Holds(const IContext& context) const override;

private:
    Window GetLatestWindow(eng::DateTime now, const IContext& context) const override;
    eng::DateTime GetNextStart(eng::DateTime now, const IContext&) const override { return now; } // none
};

} // namespace Corvane
