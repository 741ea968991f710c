/*
 * Plays a platform's game service with one setting and one flag: the player named in
 * GameServicesSetting is the account, signing in only raises the flag that makes GetPlayerId tell
 * the name, and reports are turned into text and accepted.
 */
#include "cloud/account/GameServicesSetting.h"
#include "cloud/account/IPlatformGameServices.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

namespace Corvane {
namespace {

/// Stands in for the platform's game service, which a desktop hasn't: it believes the device's services.json,
/// and writes what it hears to the log.
class LocalGameServices final : public IPlatformGameServices, public UsesContext {
    bool IsAvailable() const override { return !Settings<GameServicesSetting>().m_LocalPlayer.empty(); }
    // An empty name comes back as an engaged optional too, so IsAvailable is the one to ask first.
    eng::Task<std::optional<std::string>> SignIn() override
    {
        m_IsSignedIn = true;
        co_return Settings<GameServicesSetting>().m_LocalPlayer;
    }
    std::string GetPlayerId() const override
    {
        return m_IsSignedIn ? Settings<GameServicesSetting>().m_LocalPlayer : "";
    }
    bool HasAchievement(std::string_view) const override { return true; }
    eng::Task<bool> ReportAchievement(std::string id) override
    {
        eng::logInfo("the local game service hears of the achievement " + id);
        co_return true;
    }
    eng::Task<bool> ReportStats(PlatformStats stats) override
    {
        // Stats named Week with the counts wins 3 and losses 1 end as "counts Week wins=3
        // losses=1".
        std::string line = "the local game service counts " + stats.Name;
        for (const auto& [name, count] : stats.Counts)
            line += " " + name + "=" + std::to_string(count);
        eng::logInfo(line);
        co_return true;
    }

    bool m_IsSignedIn = false;
};

const RegisterService<LocalGameServices> Registered("PlatformGameServices");

} // namespace
} // namespace Corvane
