#pragma once

#include "abilities/AbilityIds.h"
#include "abilities/loot/TableRoll.h"
#include "core/Lifecycle.h"
#include "core/Messages.h"
#include "engine/tasks/Task.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "ui/UiIds.h"

namespace Corvane {

class ChestSettingCollection;
class ShowSceneryOperation;

namespace ChestMessages {
/// Each opened chest, and how many kinds of things it gave.
inline const MessageChannel<const ChestSettingId&, int> CHEST_OPENED("CHEST_OPENED", 8);
} // namespace ChestMessages

/// For the screens that open chests before the player's eyes. What is in them is the player's already.
struct ChestRewardData final : Locatable {
    struct Opened {
        ChestSettingId Chest;
        RewardInfo Reward;
        int Count = 1; // chests of that kind
    };
    std::vector<Opened> Chests;
};

/// Opens chests: those that features give at once, by their id, and those that wait in the inventory.
class ChestService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    enum class Nested { Keep, Open }; // chests that are found in chests
    ItemList GetRewards(const ChestSettingId& chest, Nested nested, const RollSetupData& data = {}) const;

    // --- one that never was in the inventory
    RewardInfo CollectReward(const ChestSettingId& chest, Nested nested, const InventorySource& source = {},
        const RollSetupData& data = {}) const;
    /// Saved before it is shown.
    eng::Task<RewardInfo> CollectRewardAndShow(ChestSettingId chest, Nested nested, InventorySource source);
    ShowSceneryOperation Show(ChestRewardData opened) const; // chests that were collected

    // --- those of the inventory
    bool HasChestInInventory() const;
    enum class Open {
        All,
        OnlyOnTopScenery, // if any belong there: behind a purchase, the others wait for their own screens
    };
    /// `sceneryId` opens all; without it each chest has its own.
    eng::Task<> CollectAllChestFromInventory(ScenerySettingId sceneryId, Open which = Open::All);

private:
    void ExpandChestRewards(ItemList& rewards, const RollSetupData& data, int depth) const;
    ChestRewardData::Opened OpenStack(const ItemPointer& stack) const;
    eng::Task<> ClaimRewardAndShow(ScenerySettingId sceneryId, std::vector<ItemPointer> chests);

    const ChestSettingCollection* m_Settings = nullptr;
};

} // namespace Corvane
