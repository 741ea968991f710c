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
    eng::Task<> OnExecuteAsync() override
    {
        Service<IAnalyticGameService>().TutorialStep(1, "GDPR");
        co_await ShowScreenCommand::OnExecuteAsync();
        UserData<CommonData>().SetSeenPrivacyPolicy();
        UserData<CommonData>().Save();
    }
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

    bool Holds(const IContext& context) const override
    {
        return context.UserData<CommonData>().GetSeenPrivacyPolicy() == m_Seen;
    }
};

} // namespace

} // namespace Corvane
