#include "framework/commands/CommandSetting.h"
#include "framework/commands/ShowScreenCommand.h"
#include "userdata/CommonData.h"

namespace Corvane {

namespace {

/// Lets players choose who they are. They have once they close the screen, even if they changed nothing.
class UserCharacterSetupCommand final : public ShowScreenCommand {
public:
    using ShowScreenCommand::ShowScreenCommand;

private:
    eng::Task<> OnExecuteAsync() override
    {
        co_await ShowScreenCommand::OnExecuteAsync();
        UserData<CommonData>().SetCharSet();
        UserData<CommonData>().Save();
    }
};

class UserCharacterSetupCommandSetting final : public CommandSetting {
    DESCRIBED(UserCharacterSetupCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<UserCharacterSetupCommand>(
            m_StartUpCmdSetup, m_SceneryId, ShowScreenCommand::Until::Hidden);
    }
};

} // namespace

} // namespace Corvane
