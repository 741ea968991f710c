#include "ads/IAnalyticGameService.h"
#include "framework/commands/CommandSetting.h"
#include "quests/UserLevelService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Tells the player of the next level, and gives what it brings.
class LevelUpCommand final : public Command {
public:
    LevelUpCommand(const BaseCommandSetup& setup, const ScenerySettingId& sceneryId, int tutorialNumber)
        : Command(setup)
        , m_SceneryId(sceneryId)
        , m_TutorialNumber(tutorialNumber)
    {
    }

private:
    eng::Task<> OnExecuteAsync() override
    {
        while (Service<UserLevelService>().HasLevelToAnnounce()) {
            LevelUpInfo info = Service<UserLevelService>().ProcessLevelUp();
            info.Reward.Rewards = TokensAsCards(info.Reward.Rewards);
            if (info.LevelToAnnounce == 2)
                Service<IAnalyticGameService>().TutorialStep(m_TutorialNumber, "LevelUp");
            co_await Service<ISceneryService>().Show(m_SceneryId, {info, info.Reward}).WaitForHide();
        }
    }

    const ScenerySettingId m_SceneryId;
    const int m_TutorialNumber;
};

class LevelUpCommandSetting final : public CommandSetting {
    DESCRIBED(LevelUpCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);
    FIELD(int, m_TutorialNumber) = 29; // the first level-up counts as that step of the tutorials

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<LevelUpCommand>(m_StartUpCmdSetup, m_SceneryId, m_TutorialNumber);
    }
};

} // namespace
} // namespace Corvane
