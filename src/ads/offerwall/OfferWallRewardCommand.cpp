#include "ads/AdvertisementUserData.h"
#include "ads/offerwall/OfferWallSettings.h"
#include "engine/objects/Callback.h"
#include "framework/commands/CommandSetting.h"
#include "inventory/IInventoryController.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Gives the player what he has earned with offers.
class OfferWallRewardCommand final : public Command {
public:
    using Command::Command;

private:
    eng::Task<> OnExecuteAsync() override
    {
        auto& data = UserData<AdvertisementUserData>();
        const auto& settings = Settings<TapJoyOfferWallSetting>();
        const int owed = data.GetOfferWallOwed();
        if (owed < 1)
            co_return;
        RewardInfo reward = Service<IInventoryController>().ClaimReward(
            {{settings.TapjoyManagedCurrency, owed}}, {"ads", "offer_wall"});
        data.AddOfferWallUserRewarded(owed);
        data.Save(); // one write for both
        reward.Message = settings.RewardText.GetTranslation();
        co_await Service<ISceneryService>().Show(settings.RewardScenery, {reward}).WaitForHide();
    }
};

class OfferWallRewardCommandSetting final : public CommandSettingOf<OfferWallRewardCommand> {
    DESCRIBED(OfferWallRewardCommandSetting, CommandSetting)
};

} // namespace
} // namespace Corvane
