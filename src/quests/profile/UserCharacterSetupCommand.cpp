#include "framework/commands/CommandSetting.h"
#include "framework/commands/GeneralCommandSetting.h"
#include "framework/commands/ICommandService.h"
#include "framework/commands/ShowScreenCommand.h"
#include "ui/sceneries/ISceneryService.h"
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
        const ShowSceneryOperation shown = m_SceneryService->Show(m_SceneryId);
        co_await shown.WaitForShow();
        // The page's own hint: in the queue it would wait for this command.
        eng::detach(Service<ICommandService>().TryExecuteFirstCommand(
            Settings<GeneralCommandSetting>().GetEvent(m_SceneryId, &SceneryEvents::ShowEvent)));
        co_await shown.WaitForHide();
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
