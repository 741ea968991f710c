#pragma once

#include "core/Locatable.h"
#include "core/Messages.h"
#include "engine/tasks/Task.h"

namespace Corvane {

enum class OnlineStatus { Unknown, Offline, Online };

inline const MessageChannel<OnlineStatus> ONLINE_STATUS_CHANGED("ONLINE_STATUS_CHANGED", 29);

/// Whether the internet answers, which is more than having a network.
class IConnectivity : public virtual Locatable {
public:
    virtual OnlineStatus Status() const = 0;
    bool IsOnline() const { return Status() == OnlineStatus::Online; }
    /// Ends as soon as there is an answer from outside, and never without one: give it a token.
    virtual eng::Task<> WaitUntilOnline(eng::CancelToken token) = 0;
};

/// Somebody who has already talked to a server when the game starts.
class IInitialConnectivityProvider : public virtual Locatable {
public:
    virtual eng::Task<OnlineStatus> InitialOnlineStatus() = 0;
};

} // namespace Corvane
