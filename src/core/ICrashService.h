#pragma once

#include "core/Locatable.h"
#include "engine/base/Error.h"
#include "engine/types/Described.h"

namespace Corvane {

struct ServiceDiagnosticsSnapshot;

ENUMERATION(ExceptionBehaviour, NoThrowExceptionJustSendLog, ThrowExceptionInEditorOthersJustSendLog,
    ThrowExceptionEverywhere)

/// The one sink for failures. Unless asked to throw it never does: it is called from inside handlers that go
/// on afterwards.
class ICrashService : public virtual Locatable {
public:
    virtual void LogService(const ServiceDiagnosticsSnapshot& snapshot) = 0;
    /// `message` names the failing step; `about` adds the place in the scene.
    virtual void LogException(const std::exception_ptr& exception, std::string_view message = {},
        const eng::Thing* about = nullptr,
        ExceptionBehaviour behaviour = ExceptionBehaviour::NoThrowExceptionJustSendLog)
        = 0;
};

/// A failure with its cause, for services that report a step of somebody else's.
inline std::exception_ptr FailureOf(const std::string& what, const std::exception_ptr& cause = nullptr)
{
    return std::make_exception_ptr(eng::Error(eng::ErrorKind::InvalidState, what,
        cause ? std::vector<std::exception_ptr>{cause} : std::vector<std::exception_ptr>{}));
}

} // namespace Corvane
