#include "framework/commands/CommandSetting.h"
#include "quests/UserLevelService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Tells the player of the next level, and gives what it brings.
class LevelUpCommand final : public Command {
public:
    LevelUpCommand(const BaseCommandSetup& setup, const ScenerySettingId& sceneryId)
        : Command(setup)
        , m_SceneryId(sceneryId)
    {
    }

private:
    eng::Task<> OnExecuteAsync() override
    {
        while (Service<UserLevelService>().HasLevelToAnnounce()) {
            LevelUpInfo info = Service<UserLevelService>().ProcessLevelUp();
            info.Reward.Rewards = TokensAsCards(info.Reward.Rewards);
            co_await Service<ISceneryService>().Show(m_SceneryId, {info, info.Reward}).WaitForHide();
        }
    }

    const ScenerySettingId m_SceneryId;
};

class LevelUpCommandSetting final : public CommandSetting {
    DESCRIBED(LevelUpCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<LevelUpCommand>(m_StartUpCmdSetup, m_SceneryId);
    }
};

} // namespace
} // namespace Corvane
