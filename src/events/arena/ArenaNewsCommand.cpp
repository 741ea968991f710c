#include "events/arena/ArenaService.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/ShowScreenCommand.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

/// Tells the player what has become of battles, days and seasons, one after the other.
class ArenaNewsCommand final : public ShowScreenCommand {
public:
    ArenaNewsCommand(const BaseCommandSetup& setup, const ScenerySettingId& sceneryId, ArenaNews kind)
        : ShowScreenCommand(setup, sceneryId, Until::Hidden)
        , m_Kind(kind)
    {
    }

private:
    bool IsNeeded() const override { return Service<ArenaService>().HasNews(m_Kind); }
    eng::Task<> OnExecuteAsync() override
    {
        while (std::optional<ArenaNewsData> news = Service<ArenaService>().TakeNews(m_Kind))
            co_await m_SceneryService->Show(m_SceneryId, {std::move(*news)}).WaitForHide();
    }

    const ArenaNews m_Kind;
};

class ArenaNewsCommandSetting final : public CommandSetting {
    DESCRIBED(ArenaNewsCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);
    FIELD(ArenaNews, m_Kind) = ArenaNews::Any;

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<ArenaNewsCommand>(m_StartUpCmdSetup, m_SceneryId, m_Kind);
    }
};

} // namespace

} // namespace Corvane
