#pragma once

#include "core/Locatable.h"
#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"

#include <string>

namespace Corvane {

/// What the device shows while the game is closed.
struct DeviceNotice {
    std::string Title, Text;
    std::string SmallIcon, LargeIcon; // names that the device knows; may be empty
    std::string Channel; // one that was registered
    eng::DateTime Time; // UTC
};

/// How players can tell one kind of notices from the others in their system's settings.
struct NoticeChannel {
    std::string Id, Name, Description;
    int Importance = 3; // 0 none, 2 low, 3 as usual, 4 high
};

/// The device's own notices. Failures are reported and answered with false; they never leave it.
class INotificationProvider : public virtual Locatable {
public:
    virtual eng::Task<bool> AskPermission() = 0;
    virtual void RegisterChannel(const NoticeChannel& channel) = 0; // replaces one of the same id
    virtual bool Post(int id, const DeviceNotice& notice) = 0; // replaces one of the same id
    virtual void Cancel(int id) = 0;
    virtual void CancelAll() = 0;
};

} // namespace Corvane
