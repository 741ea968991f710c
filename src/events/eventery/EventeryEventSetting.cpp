#include "events/eventery/EventeryEventSetting.h"

namespace Corvane {

ITimeCondition::Window EventeryEventSetting::GetNextWindow(eng::DateTime now, const IContext& context) const
{
    const auto* time = dynamic_cast<const ITimeCondition*>(TimeCondition.get());
    return time ? time->GetWindow(now, context) : ITimeCondition::Window();
}

} // namespace Corvane
