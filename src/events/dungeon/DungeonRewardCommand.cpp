/*
 * Shows a reward that a broken-off run left behind. The command is needed only while an active
 * dungeon has such a reward; running it takes the reward from that dungeon, puts a message on it
 * and waits until the scenery is hidden again.
 */
#include "engine/text/Texts.h"
#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "framework/commands/CommandSetting.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Tells what a run had won that the game's end broke off. The player has it already.
class DungeonRewardCommand final : public Command {
public:
    DungeonRewardCommand(const BaseCommandSetup& setup, const ScenerySettingId& scenery)
        : Command(setup)
        , m_SceneryId(scenery)
    {
    }

private:
    bool IsNeeded() const override { return FindDungeon() != nullptr; }
    eng::Task<> OnExecuteAsync() override
    {
        // Relies on IsNeeded: the dungeon is looked up anew and has to be there.
        RewardInfo reward = FindDungeon()->TakeLateReward();
        reward.Message = eng::translate("DUNGEON_LATE_REWARD");
        co_await Service<ISceneryService>().Show(m_SceneryId, {reward}).WaitForHide();
    }

    DungeonEventBehaviour* FindDungeon() const // where that happened; mostly none
    {
        // The first dungeon with a late reward is taken; other kinds of events fail the cast and
        // are passed over.
        for (const auto& event : Service<IEventeryService>().GetActiveEvents())
            if (auto* dungeon = dynamic_cast<DungeonEventBehaviour*>(event.get());
                dungeon && dungeon->HasLateReward())
                return dungeon;
        return nullptr;
    }

    const ScenerySettingId m_SceneryId;
};

class DungeonRewardCommandSetting final : public CommandSetting {
    DESCRIBED(DungeonRewardCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<DungeonRewardCommand>(m_StartUpCmdSetup, m_SceneryId);
    }
};

} // namespace
} // namespace Corvane
