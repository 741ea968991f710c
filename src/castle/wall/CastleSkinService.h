#pragma once

#include "abilities/attributes/IAttributeSource.h"
#include "battle/run/BetweenRuns.h"
#include "castle/ICastleSkinService.h"
#include "castle/wall/CastleIncome.h"
#include "castle/wall/CastleSkinSetting.h"
#include "engine/objects/Callback.h"
#include "inventory/Wardrobe.h"

namespace Corvane {

class CastleCommonSetting;
class WallData;

/// The player's castle: its level, its skins, and the income that it makes. A skin is owned while
/// the player has its unlock item, which the shop sells.
class CastleSkinService final : public ICastleSkinService, public IAttributeSource, public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    eng::Notice<> Changed; // skins, levels or the income
    CastleIncome& Income() { return *m_Income; } // from OnStart on

    // --- the level
    int GetCastleLevel() const;
    bool MaxLevelReached() const;
    const ItemList& GetLevelPrice() const; // of the next one
    bool CanUpgradeCastle() const;
    bool UpgradeCastle(); // screens ask CanUpgradeCastle first: here only the price counts

    // --- skins
    const std::vector<CastleSkinSettingsId>& GetCastleSkins() const { return m_Skins->GetAllSettingIds(); }
    CastleSkinSettingsId GetEquipped() const override;
    bool IsEquipped(const CastleSkinSettingsId& skin) const { return GetEquipped() == skin; }
    void SetEquipped(const CastleSkinSettingsId& skin);
    bool IsOwned(const CastleSkinSettingsId& skin) const { return m_Wardrobe.Owns(skin); }
    bool IsNew(const CastleSkinSettingsId& skin) const { return m_Wardrobe.IsNew(skin); }
    void SetSeen(const std::vector<CastleSkinSettingsId>& skins);
    bool AreSkinsUnlocked() const;
    std::string GetPowerDescription(const CastleSkinSettingsId& skin) const; // what it brings its wearer

    // --- screens
    eng::Task<> ShowCastleSkin(CastleSkinSettingsId skin, bool isFromEvent = false) const; // among the others
    eng::Task<> ShowWonCastle(
        CastleSkinSettingsId skin, RewardInfo reward) const; // as a treasure, then itself
    /// The game in which players win a skin. Nothing while it doesn't run.
    eng::Task<> OpenSkinEvent(EventeryEventSettingId event) const;
    /// The skin that an item unlocks; empty for other items.
    CastleSkinSettingsId GetSkinOf(const ItemSettingsID& unlockItem) const;

private:
    void AddAttributes(IRegisterGroupAttributes& player) const override; // those of the skin that is worn
    void UpdateBetweenRuns() override;
    void AddMissingRecords();
    void OpenWardrobe(IContext& context);
    void OnGained(const CastleSkinSettingsId& skin);
    void OnLost(const CastleSkinSettingsId& skin);

    const CastleCommonSetting* m_Common = nullptr;
    const CastleSkinSettingCollection* m_Skins = nullptr;
    WallData* m_CastleData = nullptr;
    std::unique_ptr<CastleIncome> m_Income;
    Wardrobe<CastleSkinSettingsId> m_Wardrobe;
};

} // namespace Corvane
