/*
 * Answers three interfaces with one object, mostly with fixed results that are ready at once. Only
 * the two logging methods do any work: they turn what they are given into a line of text, and
 * LogException may throw instead of logging it.
 */
#include "core/ICrashService.h"
#include "core/IServiceDiagnostics.h"
#include "engine/objects/Object.h"
#include "framework/RegisterService.h"
#include "userdata/ICloud.h"

namespace Corvane {
namespace {

/// Stands in for the cloud: nobody is ever signed in, the player is saved on this device alone, and failures
/// go to the log.
class LocalCloud final : public IFirebaseService, public IUserDatabaseProvider, public ICrashService {
    // --- IFirebaseService
    eng::Task<> CheckIntegrity() override { return eng::finished(); }
    void CreateApp() override { }
    void Init(bool, bool) override { }
    eng::Task<> SignIn(std::string, std::string, bool) override { return eng::finished(); }

    // --- IUserDatabaseProvider
    eng::Task<bool> SaveUserData(std::string) override { return eng::finished(false); }
    eng::Task<std::string> LoadUserData() override { return eng::finished(std::string()); }
    std::string GetUserId() const override { return "NoFireBaseId"; }
    bool IsSigned() const override { return false; }
    bool CanUpload() const override { return false; }
    void SetupUser(bool, bool) override { }
    // Saving is allowed although uploading isn't, and SaveUserData still answers false.
    bool CanSave() const override { return true; }

    // --- ICrashService
    void LogService(const ServiceDiagnosticsSnapshot& snapshot) override
    {
        eng::logError("ServiceDiagnostics: " + snapshot.ServiceName + " snapshot: " + snapshot.ToString());
    }
    void LogException(const std::exception_ptr& exception, ExceptionBehaviour behaviour,
        std::string_view message, const eng::Thing* about) override
    {
        // This comes before the choice of behaviour, so a cancelled task is neither logged nor
        // thrown on.
        if (eng::isCancelled(exception))
            return; // no failure: whoever waited isn't there any more
        // Each part ends with a space: a path "A/B" and a message "load" give "CS_Exception: A/B
        // load ".
        std::string text = "CS_Exception: ";
        if (about)
            text += eng::path(about) + " ";
        if (!message.empty())
            text += std::string(message) + " ";
        // The original exception goes along as the cause, so its description is added only to the
        // logged line.
        if (behaviour == ExceptionBehaviour::ThrowExceptionEverywhere)
            throw eng::Error(eng::ErrorKind::InvalidState, text, {exception});
        eng::logError(text + eng::describe(exception));
    }
};

const RegisterService<LocalCloud> Registered("FirebaseService");

} // namespace
} // namespace Corvane
