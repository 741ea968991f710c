#include "cloud/account/FirstPlayer.h"
#include "engine/base/Caught.h"
#include "engine/tasks/Join.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "quests/awards/AwardService.h"

#include <map>

namespace Corvane {
namespace {

constexpr double RetryDelay = 30; // real seconds after a report that wasn't accepted
constexpr double RequestTimeout = 30;

/// Tells the platform of each achievement whose first tier is done: one at a time, and again until it's
/// accepted. Only the player who was signed in first is told of: another one hasn't achieved anything here.
class PlatformAchievements final : public IActivate, public ISlowUpdate, public UsesContext {
public:
    void Activate() override // the achievements are known
    {
        m_Pending.clear();
        std::map<std::string, int> counts;
        for (const Award* award : Service<AchievementService>().GetAwards())
            ++counts[award->Setting->StoreId];
        for (const Award* award : Service<AchievementService>().GetAwards()) {
            const std::string& id = award->Setting->StoreId;
            if (id.empty())
                continue;
            if (counts[id] > 1 || !Service<IPlatformGameServices>().HasAchievement(id))
                eng::logWarning(
                    "achievement " + id + " isn't reported: the platform has none, or we have two");
            else
                m_Pending.push_back({award->Setting, 0});
        }
        m_IsActive = true;
    }
    void DeActivate() override { m_IsActive = false; }

    void OnSlowUpdate(float) override
    {
        if (!m_IsActive || m_Running.pending() || !m_Player.IsSignedIn(Service<IPlatformGameServices>()))
            return;
        for (Report& report : m_Pending)
            if (report.RetryAt <= eng::sinceStart() && HasCompletedFirstTier(report.Achievement)) {
                m_Running = Send(report.Achievement);
                return;
            }
    }

private:
    struct Report {
        AwardSettingId Achievement;
        double RetryAt; // real seconds since the start
    };

    bool HasCompletedFirstTier(const AwardSettingId& id) const
    {
        for (const Award* award : Service<AchievementService>().GetAwards())
            if (award->Setting == id)
                return award->StepIndex(id->Ladder()) > (award->IsBehindNewTier ? 1 : 0)
                    || (!id->Tiers.empty() && award->Count() >= id->Tiers.front().Goal);
        return false;
    }

    eng::Task<> Send(AwardSettingId achievement)
    {
        const std::string id = achievement->StoreId;
        bool isAccepted = false;
        try {
            isAccepted = co_await eng::within(
                RequestTimeout, Service<IPlatformGameServices>().ReportAchievement(id));
            if (!isAccepted)
                eng::logWarning("Platform achievement " + id + ": it wasn't accepted");
        } catch (...) {
            eng::logWarning("Platform achievement " + id + ": " + eng::describe(eng::caughtFailure()));
        }
        if (isAccepted && m_Player.IsSignedIn(Service<IPlatformGameServices>()))
            std::erase_if(m_Pending, [&](const Report& report) { return report.Achievement == achievement; });
        for (Report& report : m_Pending)
            if (report.Achievement == achievement)
                report.RetryAt = eng::sinceStart() + RetryDelay;
    }

    std::vector<Report> m_Pending;
    FirstPlayer m_Player;
    eng::Task<> m_Running;
    bool m_IsActive = false;
};

const RegisterService<PlatformAchievements> Registered;

} // namespace
} // namespace Corvane
