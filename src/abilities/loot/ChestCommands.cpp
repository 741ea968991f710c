#include "abilities/loot/ChestService.h"
#include "framework/commands/CommandSetting.h"
#include "inventory/ItemCategory.h"
#include "shop/ShopCommonSetting.h"

// Chests of the inventory open by themselves when designers say so, and when they were bought.
namespace Corvane {
namespace {

class SimpleChestCommand final : public Command {
public:
    SimpleChestCommand(const BaseCommandSetup& setup, const ScenerySettingId& sceneryId)
        : Command(setup)
        , m_ChestSceneryId(sceneryId)
    {
    }

private:
    eng::Task<> OnExecuteAsync() override
    {
        return Service<ChestService>().CollectAllChestFromInventory(m_ChestSceneryId);
    }

    const ScenerySettingId m_ChestSceneryId;
};

} // namespace

class SimpleChestCommandSetting final : public CommandSetting {
    DESCRIBED(SimpleChestCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId); // empty: that of each chest

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<SimpleChestCommand>(m_StartUpCmdSetup, m_SceneryId);
    }
};

class ConditionHasChestInInventory final : public Condition {
    DESCRIBED(ConditionHasChestInInventory, Condition)
    FIELD(bool, m_HasChest) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<ChestService>().HasChestInInventory() == m_HasChest;
    }
};

/// Who buys a chest sees what is in it. Those that a battle has dropped wait until it is over, though
/// something is bought in it.
class BuyChestRewardPostProcess final : public IRewardPostProcess {
    DESCRIBED(BuyChestRewardPostProcess, IRewardPostProcess)
    FIELD(ScenerySettingId, m_ScenerySettingId); // empty: that of each chest

    static bool HasChest(const RewardInfo& reward)
    {
        return std::ranges::any_of(reward.Rewards,
            [](const InventoryItemCreateData& item) { return item.Sid->Category() == ItemCategory::Chest; });
    }
    eng::Task<> ProcessReward(IContext& context, std::vector<RewardInfo> rewards) const override
    {
        auto& chests = context.Service<ChestService>();
        if (chests.HasChestInInventory() && std::ranges::any_of(rewards, HasChest))
            eng::detach(chests.CollectAllChestFromInventory(
                m_ScenerySettingId, ChestService::Open::OnlyOnTopScenery));
        return eng::finished();
    }
};

} // namespace Corvane
