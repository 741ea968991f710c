#pragma once

#include "castle/buildings/IVendorBonusSettings.h"
#include "castle/wall/ICastleGenerationSettings.h"
#include "events/arena/IArenaCapacitySetting.h"
#include "framework/Condition.h"
#include "inventory/EnergyService.h"
#include "inventory/InventorySource.h"
#include "inventory/ItemSettings.h"
#include "offers/IDungeonAttemptsSetting.h"
#include "offers/IGameSpeedSettings.h"
#include "offers/OfferIds.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// Something that the player has only as long as the pass.
struct VipExtraReward {
    DESCRIBED(VipExtraReward)
    FIELD(InventoryItemCreateData, m_Reward);
    FIELD(bool, m_GrantOnActivation) = true; // otherwise the product that sells the pass gives it
};

/// An item that helps its holder for a while. What it does beside its rewards is up to each kind.
class VipPassSetting : public ItemSettings, public IItemDescription {
    DESCRIBED(VipPassSetting, ItemSettings)
public:
    FIELD(LocalizedTermId, m_Description);
    FIELD(std::unique_ptr<Condition>, ResetTimeCondition); // a window in UTC, from its activation on
    FIELD(VipTokenSettingId, m_LifeTimeTokenSettingId); // whoever holds it keeps the pass
    FIELD(std::vector<VipExtraReward>, m_RewardsToResetWithExpiration);
    FIELD(ItemList, m_InstatRewards); // once a period
    FIELD(ItemList, m_DailyRewards);
    FIELD(std::unique_ptr<Condition>, m_DailyRewardResetTimeCondition); // a window in UTC; none: its day
    FIELD(std::vector<LocalizedTermId>, m_FeatureDescriptions); // one line each
    FIELD(std::vector<float>, m_FeatureValues); // {0} of each line, for as many as there are
    FIELD(std::vector<eng::AssetAddress>, m_FeatureIcons); // one for each of them
    FIELD(eng::AssetAddress, m_Picture); // fills a window

    int Category() const override { return ItemCategory::VipPass; }
    bool IsStackable() const override { return false; }
    std::string GetDescription() const override { return m_Description.GetTranslation(); }
    eng::DateTime GetEndTime(eng::DateTime utcNow, const IContext& context) const;
    eng::DateTime GetNextDay(eng::DateTime utcNow, const IContext& context) const; // with its reward
    std::string DescribeFeature(size_t line) const;
};

class VipPassSettingCollection final : public SettingsCollection<VipPassSetting> {
    DESCRIBED(VipPassSettingCollection, SettingsCollection<VipPassSetting>)
};

/// Keeps a pass for good.
class VipTokenSetting final : public ItemSettings, public IItemDescription {
    DESCRIBED(VipTokenSetting, ItemSettings)
public:
    FIELD(LocalizedTermId, m_Description);
    FIELD(VipPassSettingId, m_VipPassSettingId);

    int Category() const override { return ItemCategory::VipToken; }
    bool IsStackable() const override { return false; }
    std::string GetDescription() const override { return m_Description.GetTranslation(); }
};

class VipTokenSettingCollection final : public SettingsCollection<VipTokenSetting> {
    DESCRIBED(VipTokenSettingCollection, SettingsCollection<VipTokenSetting>)
};

class VipSystemCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(VipSystemCommonSetting, SettingObject)
public:
    FIELD(VipPassSettingId, m_SilverPassSettingId);
    FIELD(VipPassSettingId, m_GoldPassSettingId);
    FIELD(ItemSettingsID, m_DailyDropSettingId); // one a day for each pass
    FIELD(Corvane::InventorySource, m_InventorySource);
};

// --- the kinds of passes

/// Faster battles and more energy.
class RoyalPrivilegePassSetting final : public VipPassSetting,
                                        public IGameSpeedSettings,
                                        public IMaxEnergySetting {
    DESCRIBED(RoyalPrivilegePassSetting, VipPassSetting)
    // The slowest and the fastest.
    FIELD(eng::Vec2, Uncleared) { 1, 1.5f };
    FIELD(eng::Vec2, Cleared) { 1, 2 };
    FIELD(eng::Vec2, LifeTimeSpeed) { 1, 2.5f };
    FIELD(int, MaxFoodCapacity) = 50;

public:
    eng::Vec2 GetGameSpeeds(bool cleared, bool hasLifeTime) const override
    {
        return hasLifeTime ? LifeTimeSpeed : cleared ? Cleared : Uncleared;
    }
    int GetMaxEnergy() const override { return MaxFoodCapacity; }
};

/// A castle that earns more, and more attempts in live events.
class RoyalTreasurePassSetting final : public VipPassSetting,
                                       public ICastleGenerationSettings,
                                       public IDungeonAttemptsSetting,
                                       public IArenaCapacitySetting {
    DESCRIBED(RoyalTreasurePassSetting, VipPassSetting)
    FIELD(eng::TimeSpan, m_CoinRegenRate);
    FIELD(eng::TimeSpan, m_ScrollRegenRate);
    FIELD(eng::TimeSpan, m_CardRegenRate);
    FIELD(float, m_ResourceBonusMultiplier) = 0; // percent
    FIELD(int, m_AdditionalAttends) = 0;
    FIELD(int, m_AdditionalArenaCapacity) = 0;

public:
    eng::TimeSpan GetCoinRegenRate() const override { return m_CoinRegenRate; }
    eng::TimeSpan GetScrollRegenRate() const override { return m_ScrollRegenRate; }
    eng::TimeSpan GetCardRegenRate() const override { return m_CardRegenRate; }
    float GetResourceBonusPercentage() const override { return m_ResourceBonusMultiplier; }
    int GetAdditionalAttends() const override { return m_AdditionalAttends; }
    int GetAdditionalCapacity() const override { return m_AdditionalArenaCapacity; }
};

/// Buildings that make more.
class VipLifetimeTokenSetting final : public VipPassSetting, public IVendorBonusSettings {
    DESCRIBED(VipLifetimeTokenSetting, VipPassSetting)
    FIELD(std::vector<ResourcesVendorSettingId>, m_EffectedVendors);
    FIELD(float, m_ProductionMultiplier) = 0; // 0.25: a quarter more

public:
    float GetProductionBonus(const ResourcesVendorSettingId& vendor) const override
    {
        return std::ranges::count(m_EffectedVendors, vendor) > 0 ? m_ProductionMultiplier : 0;
    }
};

} // namespace Corvane
