#include "abilities/loot/ClaimedReward.h"
#include "framework/commands/CommandSetting.h"
#include "offers/passes/BattlePassService.h"

namespace Corvane {
namespace {

/// Hands over what players left unclaimed in a season that has ended.
class ClaimBattlePassRewardsCommand final : public Command {
public:
    using Command::Command;

private:
    bool IsNeeded() const override { return Service<BattlePassService>().HasUnclaimedRewards(); }
    eng::Task<> OnExecuteAsync() override
    {
        return ShowReward(Context(), Service<BattlePassService>().ClaimUnclaimedRewards());
    }
};

class ClaimBattlePassRewardsCommandSetting final : public CommandSettingOf<ClaimBattlePassRewardsCommand> {
    DESCRIBED(ClaimBattlePassRewardsCommandSetting, CommandSetting)
};

} // namespace
} // namespace Corvane
