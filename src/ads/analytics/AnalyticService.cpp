#include "ads/analytics/IAnalyticModule.h"
#include "ads/analytics/LimitedAnalyticsPolicy.h"
#include "core/Lifecycle.h"
#include "device/BuilderData.h"
#include "device/IDebugService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "platform/IPrivacyService.h"
#include "userdata/IUser.h"

namespace Corvane {
namespace {

bool Has(AnalyticModuleType groups, AnalyticModuleType group)
{
    return (static_cast<int>(groups) & static_cast<int>(group)) != 0;
}

/// The only way out for what the game tells of its players. Each module gets what the player allows it to
/// know.
class AnalyticService final : public IAnalyticService,
                              public IInitializeWithContext,
                              public IStarteableWithContext {
    IPrivacyService* m_Privacy = nullptr;
    const IUserIds* m_Player = nullptr; // none before the save is loaded
    std::vector<IAnalyticModule*> m_Modules;

    void Initialize(IContext& context) override
    {
        m_Privacy = &context.Service<IPrivacyService>();
        m_Privacy->Changed.add({this, &AnalyticService::OnPrivacyChanged});
        m_Modules = context.Services().GetAll<IAnalyticModule>();
        for (const auto& [group, name] :
            {std::pair(AnalyticModuleType::Game, "Game"), std::pair(AnalyticModuleType::MMP, "MMP"),
                std::pair(AnalyticModuleType::Telemetry, "Telemetry")})
            if (std::ranges::none_of(m_Modules,
                    [group](const IAnalyticModule* module) { return Has(module->GetModuleType(), group); }))
                eng::logError("No " + std::string(name) + " Analytics modules found");
    }
    void OnStart(IContext& context) override
    {
        m_Player = &context.Service<IUserIds>();
        IntroducePlayer();
    }
    void OnFinish(IContext&) override { m_Player = nullptr; }

    void LogEvent(AnalyticModuleType type, const AnalyticEvent& event) override
    {
        for (IAnalyticModule* module : m_Modules) {
            if (event.Name.empty() || !Has(module->GetModuleType(), type))
                continue;
            eng::guard(nullptr, [&] { // whoever tells of a battle has better things to do
                if (IsWhole(*module))
                    module->LogEvent(event);
                else if (IsStripped(*module))
                    module->LogEvent(LimitedAnalyticsPolicy::Strip(event));
            });
        }
    }
    void SetUserProperty(AnalyticModuleType type, std::string_view name, std::string_view value) override
    {
        for (IAnalyticModule* module : m_Modules)
            if (Has(module->GetModuleType(), type) && IsWhole(*module))
                eng::guard(nullptr, [&] { module->SetUserProperty(name, value); });
    }
    void LogUserLevelUp(AnalyticModuleType type, int level) override
    {
        LogEvent(type, {"level_up", {{"level", int64_t(level)}}});
    }
    void LogGameLogin(AnalyticModuleType type) override { LogEvent(type, {"login"}); }

    bool IsWhole(const IAnalyticModule& module) const
    {
        return module.GetModuleType() == AnalyticModuleType::MMP ? m_Privacy->Allows().CanShareAttribution()
                                                                 : m_Privacy->Allows().CanCollectAnalytics();
    }
    bool IsStripped(const IAnalyticModule& module) const
    {
        return module.GetModuleType() == AnalyticModuleType::MMP
            ? m_Privacy->Allows().CanSendAttribution()
            : m_Privacy->Allows().CanSendLimitedAnalytics();
    }

    void OnPrivacyChanged()
    {
        for (IAnalyticModule* module : m_Modules)
            if (!IsWhole(*module))
                eng::guard(nullptr, [&] { module->Forget(); });
        IntroducePlayer();
    }
    void IntroducePlayer()
    {
        if (!m_Player)
            return;
        SetUserProperty(AnalyticModuleType::All, "user_id", m_Player->GetAnalyticsUserId());
        SetUserProperty(AnalyticModuleType::All, "userDataId", m_Player->GetUserDataId());
        const bool isTest = IDebugService::IsForDevelopers; // whoever counts players leaves these out
        SetUserProperty(AnalyticModuleType::Game, "is_testing_build", isTest ? "true" : "false");
        SetUserProperty(
            AnalyticModuleType::Game, "is_testing_build_type", isTest ? "developer_build" : "final_build");
        SetUserProperty(AnalyticModuleType::MMP, "appVersion", BuilderData::GetInstance().GetVersionText());
    }
};

const RegisterService<AnalyticService> Registered;

} // namespace
} // namespace Corvane
