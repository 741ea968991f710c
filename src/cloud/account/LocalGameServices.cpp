#include "cloud/account/GameServicesSetting.h"
#include "cloud/account/IPlatformGameServices.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

namespace Corvane {
namespace {

/// Stands in for the platform's game service, which a desktop hasn't: it believes the device's services.json.
class LocalGameServices final : public IPlatformGameServices, public UsesContext {
    bool IsAvailable() const override { return !Settings<GameServicesSetting>().m_LocalPlayer.empty(); }
    eng::Task<std::optional<std::string>> SignIn() override
    {
        co_return Settings<GameServicesSetting>().m_LocalPlayer;
    }
};

const RegisterService<LocalGameServices> Registered("PlatformGameServices");

} // namespace
} // namespace Corvane
