#include "cloud/backend/BackendSetting.h"
#include "cloud/backend/WebRequestRunner.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Requests to the maker's backend carry its key, end in time, and keep the game's clock right.
class BackendWebRequestRunnerFactory final : public WebRequestRunnerFactory, public UsesContext {
    WebRequestRunnerBuilder NewRunnerBuilder() const override
    {
        return WebRequestRunnerBuilder::ForBackend(Settings<BackendSetting>())
            .WithTimeSync(Services().Get<ITimeService>());
    }
};

const RegisterService<BackendWebRequestRunnerFactory> Registered;

} // namespace
} // namespace Corvane
