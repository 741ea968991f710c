#pragma once

#include "framework/Condition.h"
#include "ui/badges/INewNotificationService.h"

namespace Corvane {

/// Gives the badge of a page that opens by a condition: once, when it has. `wasGiven` is saved as a number.
/// True: it was now.
inline bool GiveOpeningBadge(
    IContext& context, const Condition* opens, const NewNotificationSettingID& badge, int& wasGiven)
{
    if (wasGiven == 1 || !opens || !IsTrue(opens, context))
        return false;
    wasGiven = 1;
    context.Service<INewNotificationService>().AddNotification(badge);
    return true;
}

} // namespace Corvane
