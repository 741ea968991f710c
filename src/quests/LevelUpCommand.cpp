#include "ads/IAnalyticGameService.h"
#include "cards/CardUnlockPopupService.h"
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
            PresentNewUnits(info);
            if (info.LevelToAnnounce == 2)
                Service<IAnalyticGameService>().TutorialStep(m_TutorialNumber, "LevelUp");
            co_await Service<ISceneryService>().Show(m_SceneryId, {info, info.Reward}).WaitForHide();
        }
    }

    /// With their cards in place of their tokens, so that no other screen has to follow for them.
    void PresentNewUnits(LevelUpInfo& info) const
    {
        ItemList& items = info.Reward.Rewards;
        std::vector<int>& uids = info.Reward.RewardInventoryUids;
        items = TokensAsCards(std::move(items));
        for (size_t i = items.size(); i-- > 0;) {
            const auto* card
                = Service<CardUnlockPopupService>().TakeNewUnit(UnitSettingId(items[i].Sid.GetGuid()));
            if (!card)
                continue;
            info.NewUnits.emplace(info.NewUnits.begin(), *card);
            items.erase(items.begin() + static_cast<std::ptrdiff_t>(i));
            if (i < uids.size())
                uids.erase(uids.begin() + static_cast<std::ptrdiff_t>(i));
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
