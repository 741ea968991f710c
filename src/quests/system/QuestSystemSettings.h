#pragma once

#include "engine/render/Palette.h"
#include "framework/Condition.h"
#include "inventory/InventorySource.h"
#include "inventory/RewardLadder.h"
#include "inventory/items/CurrencySettings.h"
#include "quests/goals/GoalSettings.h"
#include "quests/navigation/QuestNavigationSetting.h"
#include "quests/system/QuestIds.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

class QuestSettings final : public SettingObject {
    DESCRIBED(QuestSettings, SettingObject)
public:
    FIELD(bool, m_QuestEnabled) = true; // without it nobody gets the quest any more
    FIELD(eng::AssetAddress, Icon);
    FIELD(eng::Hue, Hue) = "plum"; // of the slot that holds the icon
    FIELD(std::vector<std::unique_ptr<GoalSettings>>, Goals); // one: players read of no other
    FIELD(ItemList, Rewards);
    FIELD(QuestNavigationSettingId, Navigation); // to where it can be done; may be none
};

/// Quests that open together. By design they never close again, except with their vendor.
class QuestSystemGroupSetting final : public SettingsCollection<QuestSettings> {
    DESCRIBED(QuestSystemGroupSetting, SettingsCollection<QuestSettings>)
public:
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // none: open from the start
    FIELD(Corvane::InventorySource, InventorySource);
};

class QuestSystemGroupSettingsCollection final : public SettingsCollection<QuestSystemGroupSetting> {
    DESCRIBED(QuestSystemGroupSettingsCollection, SettingsCollection<QuestSystemGroupSetting>)
};

/// Groups of quests with a common period, and what it earns to finish many of them: "today", "this week".
class QuestSystemVendorSetting final : public SettingObject {
    DESCRIBED(QuestSystemVendorSetting, SettingObject)
public:
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // while it fails, there are no quests
    FIELD(std::unique_ptr<Condition>, TimeCondition); // an ITimeCondition: the period. None: it never ends
    FIELD(std::vector<QuestSystemGroupSettingId>, QuestGroups); // in the order in which they open
    FIELD(bool, ResetCurrencyInInventoryOnStart) = true; // of each period
    FIELD(bool, IsPartOfEvent) = false; // whose own page shows them
    FIELD(CurrencySettingId, BigRewardCurrency);
    FIELD(RewardSteps, Rewards); // for how much the player has; it isn't spent
    FIELD(Corvane::InventorySource, InventorySource);

    RewardLadder Bar() const { return {Rewards, RewardLadder::Goals::InAll}; }
};

class QuestSystemVendorSettingCollection final : public SettingsCollection<QuestSystemVendorSetting> {
    DESCRIBED(QuestSystemVendorSettingCollection, SettingsCollection<QuestSystemVendorSetting>)
};

} // namespace Corvane
