#include "events/eventery/EventeryEventSetting.h"

namespace Corvane {

ITimeCondition::Window EventeryEventSetting::GetNextWindow(eng::DateTime now, IContext& context) const
{
    const auto* time = dynamic_cast<const ITimeCondition*>(TimeCondition.get());
    if (!time)
        return {};
    TimeCondition->SetContexts(context);
    TimeCondition->Prepare();
    return time->GetWindow(now);
}

} // namespace Corvane
