#include "ads/IAnalyticGameService.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/ShowScreenCommand.h"
#include "userdata/CommonData.h"

namespace Corvane {

namespace {

/// Shows a new player what becomes of their data. It counts as seen once they have closed it.
class ShowPrivacyPolicyCommand final : public ShowScreenCommand {
public:
    using ShowScreenCommand::ShowScreenCommand;

private:
    void OnGameContexts(IContext& context) override
    {
        ShowScreenCommand::OnGameContexts(context);
        m_CommonData = context.UserData().Require<CommonData>();
        m_Analytics = context.Services().Require<IAnalyticGameService>();
    }
    eng::Task<> OnExecuteAsync() override
    {
        m_Analytics->TutorialStep(1, "GDPR");
        co_await ShowScreenCommand::OnExecuteAsync();
        m_CommonData->SetSeenPrivacyPolicy();
        m_CommonData->Save();
    }

    CommonData* m_CommonData = nullptr;
    IAnalyticGameService* m_Analytics = nullptr;
};

class ShowPrivacyPolicyCommandSetting final : public CommandSetting {
    DESCRIBED(ShowPrivacyPolicyCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<ShowPrivacyPolicyCommand>(
            m_StartUpCmdSetup, m_SceneryId, ShowScreenCommand::Until::Hidden);
    }
};

class ConditionSeenPrivacyPolicy final : public Condition {
    DESCRIBED(ConditionSeenPrivacyPolicy, Condition)
    FIELD(bool, m_Seen) = false;
    const CommonData* m_CommonData = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_CommonData = context.UserData().Require<CommonData>();
    }
    bool OnIsTrue() const override { return m_CommonData->GetSeenPrivacyPolicy() == m_Seen; }
};

} // namespace

} // namespace Corvane
