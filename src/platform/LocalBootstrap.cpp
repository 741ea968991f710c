#include "core/IFeatureFlagProvider.h"
#include "engine/data/Clock.h"
#include "framework/RegisterService.h"
#include "userdata/time/ITimeServer.h"

namespace Corvane {
namespace {

/// Stands in for the backend: it has no opinion on any flag, and believes the device's clock.
class LocalBootstrap final : public IFeatureFlagProvider, public ITimeServer {
    std::optional<bool> TryGet(std::string_view) const override { return {}; }
    eng::Task<std::optional<eng::DateTime>> GetServerTime() override
    {
        return eng::finished(std::optional(eng::now()));
    }
};

const RegisterService<LocalBootstrap> Registered("BootstrapService");

} // namespace
} // namespace Corvane
