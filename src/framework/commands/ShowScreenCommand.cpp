#include "framework/commands/ShowScreenCommand.h"

#include "framework/commands/CommandSetting.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

class ShowScreenCommandSetting final : public CommandSetting {
    DESCRIBED(ShowScreenCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);
    FIELD(bool, m_WaitForHide) = true;

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        using Until = ShowScreenCommand::Until;
        return std::make_shared<ShowScreenCommand>(
            m_StartUpCmdSetup, m_SceneryId, m_WaitForHide ? Until::Hidden : Until::Covered);
    }
};

} // namespace

ShowScreenCommand::ShowScreenCommand(
    const BaseCommandSetup& setup, const ScenerySettingId& sceneryId, Until until)
    : Command(setup)
    , m_SceneryId(sceneryId)
    , m_Until(until)
{
}

void ShowScreenCommand::OnGameContexts(IContext& context)
{
    m_SceneryService = context.Services().Require<ISceneryService>();
}

eng::Task<> ShowScreenCommand::OnExecuteAsync()
{
    const ShowSceneryOperation shown = m_SceneryService->Show(m_SceneryId);
    co_await (m_Until == Until::Hidden ? shown.WaitForHide() : shown.WaitWhileOnTop());
}

} // namespace Corvane
