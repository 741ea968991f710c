#pragma once

#include "castle/IWallService.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/UsesContext.h"
#include "inventory/Wardrobe.h"

namespace Corvane {

class WallCommonSetting;
class WallData;

/// The player's wall: its level and its skins. What fails to be paid changes nothing.
class WallSkinService final : public IWallService, public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    eng::Notice<> Changed; // skins or levels

    // --- the level
    int GetWallLevel() const override;
    bool MaxLevelReached() const;
    const ItemList& GetLevelPrice() const; // of the next one
    bool CanUpgradeWall() const;
    bool UpgradeWall();

    // --- skins
    const std::vector<WallSkinSettingsId>& GetWallSkins() const; // in their order
    WallSkinSettingsId GetEquipped() const override;
    bool IsEquipped(const WallSkinSettingsId& skin) const { return GetEquipped() == skin; }
    void SetEquipped(const WallSkinSettingsId& skin);
    bool IsWallUnlocked(const WallSkinSettingsId& skin) const;
    bool IsWallPurchased(const WallSkinSettingsId& skin) const;
    bool BuySkin(const WallSkinSettingsId& skin); // for its price; doesn't put it on
    bool IsNew(const WallSkinSettingsId& skin) const { return m_Wardrobe.IsNew(skin); }
    void SetSkinsSeen(); // those that are unlocked
    bool AreSkinsUnlocked() const;

    // --- in battle
    WallSetup GetWallSetup() const override { return GetWallSetup(GetEquipped(), GetWallLevel()); }
    WallSetup GetWallSetup(const WallSkinSettingsId& skinId, int wallLevel) const;
    /// What an attribute of that wall is worth at that level, as a battle would begin.
    double GetAttributePower(
        const WallSkinSettingsId& skin, const AttributeSettingId& attribute, int wallLevel) const;
    std::vector<WallAttackSetup> GetActiveWallSkillsForCurrentWall(int wallLevel) const override;

private:
    void AddMissingRecords();
    void CheckWallUnlock();

    const WallCommonSetting* m_Common = nullptr;
    const WallSkinSettingCollection* m_Skins = nullptr;
    WallData* m_WallData = nullptr;
    Wardrobe<WallSkinSettingsId> m_Wardrobe;
};

} // namespace Corvane
