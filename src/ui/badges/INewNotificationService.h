#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "ui/UiIds.h"

namespace Corvane {

/// Badges: marks on buttons that there is something new behind them. They stay until the player has looked.
class INewNotificationService : public virtual Locatable {
public:
    virtual void AddNotification(const NewNotificationSettingID& id) = 0; // saved at once
    virtual void RemoveNotification(const NewNotificationSettingID& id) = 0;
    virtual bool HasNotification(const NewNotificationSettingID& id) const = 0;

    eng::Notice<> Changed;
};

} // namespace Corvane
