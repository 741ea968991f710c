#pragma once

#include "abilities/attributes/IAttributeSource.h"
#include "castle/IWallService.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"

namespace Corvane {

class IAnalyticGameService;
class IInventoryController;
class INewNotificationService;
class WallCommonSetting;
class WallData;
struct WallSkinData;

/// The player's wall: its level, the skins and the skills. What fails to be paid changes nothing.
class WallSkinService final : public IWallService,
                              public IAttributeSource,
                              public IInitializeWithContext,
                              public IStarteableWithContext {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;

    eng::Notice<> Changed; // skins or levels

    // --- the level
    int GetWallLevel() const override;
    bool MaxLevelReached() const;
    const ItemList& GetLevelPrice() const; // of the next one
    bool CanUpgradeWall();
    bool UpgradeWall();

    // --- skins
    const std::vector<WallSkinSettingsId>& GetWallSkins() const; // in their order
    WallSkinSettingsId GetEquipped() const override;
    bool IsEquipped(const WallSkinSettingsId& skin) const { return GetEquipped() == skin; }
    void SetEquipped(const WallSkinSettingsId& skin);
    bool IsWallUnlocked(const WallSkinSettingsId& skin) const;
    bool IsWallPurchased(const WallSkinSettingsId& skin) const;
    bool PurchaseSkinWall(const WallSkinSettingsId& skin); // doesn't put it on
    bool AreSkinsUnlocked() const;

    // --- skills
    std::vector<WallSkillSettingId> GetAllSkills() const;
    int GetSkillLevel(const WallSkillSettingId& skill) const; // from 1
    bool SkillMaxLevelReached(const WallSkillSettingId& skill) const;
    const InventoryItemCreateData& GetSkillUpgradePrice(const WallSkillSettingId& skill) const;
    bool CanUpgradeSkill(const WallSkillSettingId& skill) const;
    bool UpgradeWallSkill(const WallSkillSettingId& skill);
    bool AreSkillsUnlocked(); // gives a badge the first time that they are
    std::string GetWallSkillDescription(const WallSkillSettingId& skill) const;
    std::string GetWallSkillDescription(const WallSkillSettingId& skill, int level) const;

    // --- in battle
    WallSetup GetWallSetup() override { return GetWallSetup(GetEquipped(), GetWallLevel()); }
    /// What an attribute of that wall is worth at that level, as a battle would begin.
    double GetAttributePower(
        const WallSkinSettingsId& skin, const AttributeSettingId& attribute, int wallLevel);
    ItemAttributes GetAllActiveSkillsAttributes(int wallLevel) const // of the wall itself
    {
        return GetSkillsAttributes(GetEquipped(), wallLevel);
    }
    std::vector<BasicAttributeProviderSetting> GetActiveSkillsGroupAttributes(int wallLevel) const;
    std::vector<WallAttackSetup> GetActiveWallSkillsForCurrentWall(int wallLevel) const override;

private:
    WallSetup GetWallSetup(const WallSkinSettingsId& skinId, int wallLevel);
    ItemAttributes GetSkillsAttributes(const WallSkinSettingsId& skin, int wallLevel) const;
    void AddAttributes(IRegisterGroupAttributes& player) const override;
    void AddMissingRecords();
    void CheckWallUnlock();
    template <class Call>
    void ForEachActiveSkill(const WallSkinSettingsId& skin, int wallLevel, Call&& call) const;

    IContext* m_Context = nullptr;
    IInventoryController* m_Inventory = nullptr;
    INewNotificationService* m_Badges = nullptr;
    IAnalyticGameService* m_Analytics = nullptr;
    const WallCommonSetting* m_Common = nullptr;
    const WallSkinSettingCollection* m_Skins = nullptr;
    const WallSkillSettingCollection* m_Skills = nullptr;
    WallData* m_WallData = nullptr;
    std::optional<LeveledUpgrades> m_Upgrades; // of the last setup
};

} // namespace Corvane
