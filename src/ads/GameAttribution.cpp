#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/CastleService.h"
#include "device/BuilderData.h"
#include "framework/IActivate.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "platform/IAnalyticService.h"
#include "platform/IPrivacyService.h"
#include "quests/UserLevelService.h"

namespace Corvane {
namespace {

/// Tells those who measure where players come from how far such players get.
class GameAttribution final : public IActivate, public UsesContext {
    void Activate() override // how far the player is can be asked now
    {
        Service<IPrivacyService>().Changed.add({this, &GameAttribution::Introduce});
        Messages::Subscribe(CampaignMessages::NEW_STAGE_UNLOCKED, {this, &GameAttribution::OnStageUnlocked});
        Messages::Subscribe(PLAYER_LEVEL_CHANGED, {this, &GameAttribution::OnLevelChanged});
        Introduce();
    }
    void Introduce() // again after each answer of the player: nobody may have listened before
    {
        DescribePlayer();
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::MMP,
            {"app_version", {{"attr_app_version", BuilderData::GetInstance().GetVersionText()}}});
    }

    std::string LastStage() const
    {
        const std::string stage = Service<CastleService>().GetLastStageName();
        return stage.empty() ? "none" : stage;
    }
    void DescribePlayer()
    {
        auto& analytics = Service<IAnalyticService>();
        analytics.SetUserProperty(AnalyticModuleType::MMP, "lastStage", LastStage());
        analytics.SetUserProperty(
            AnalyticModuleType::MMP, "userLevel", std::to_string(Service<UserLevelService>().GetLevel()));
    }
    void OnLevelChanged(int) { DescribePlayer(); }
    void OnStageUnlocked(const StageSettingId&, const StageSettingId&)
    {
        DescribePlayer();
        Service<IAnalyticService>().LogEvent(
            AnalyticModuleType::MMP, {"last_stage", {{"attr_cleared_stage", LastStage()}}});
    }
};

const RegisterService<GameAttribution> Registered;

} // namespace
} // namespace Corvane
