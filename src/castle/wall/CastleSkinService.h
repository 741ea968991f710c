#pragma once

#include "abilities/attributes/IAttributeSource.h"
#include "castle/ICastleSkinService.h"
#include "castle/wall/CastleIncome.h"
#include "castle/wall/CastleSkinSetting.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"

#include <functional>

namespace Corvane {

class CastleCommonSetting;
class WallData;

/// When players can get a skin that belongs to a live event.
struct CastleSkinEventData {
    bool IsBought = false, IsEventRunning = false, IsEventPlanned = false, IsEventLastChance = false;
    eng::DateTime StartTime, EndTime, LastChanceTime, TimeNow;
};

/// The player's castle: its level, its skins, and the income that it makes. A skin is owned while
/// the player has its unlock item, which the shop sells.
class CastleSkinService final : public ICastleSkinService,
                                public IAttributeSource,
                                public IStarteableWithContext,
                                public ISlowUpdate,
                                public IGameplayState,
                                public UsesContext {
public:
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;

    eng::Notice<> Changed; // skins, levels or the income
    CastleIncome& Income() { return *m_Income; } // from OnStart on

    // --- the level
    int GetCastleLevel() const;
    bool MaxLevelReached() const;
    const ItemList& GetLevelPrice() const; // of the next one
    bool CanUpgradeCastle();
    bool UpgradeCastle(); // screens ask CanUpgradeCastle first: here only the price counts

    // --- skins
    std::vector<CastleSkinSettingsId> GetCastleSkins() const;
    CastleSkinSettingsId GetEquipped() const override;
    bool IsEquipped(const CastleSkinSettingsId& skin) const { return GetEquipped() == skin; }
    void SetEquipped(const CastleSkinSettingsId& skin);
    bool IsOwned(const CastleSkinSettingsId& skin) const;
    /// Those that the player has or can get now, in the order of the skin screen. Without a filter all of
    /// them.
    using Filter = std::function<bool(const CastleSkinSettingsId&)>;
    std::vector<CastleSkinSettingsId> GetCastleSkinsData(const Filter& filter = {});
    bool AreSkinsUnlocked(); // gives a badge the first time that they are
    bool HasNotification();
    bool HasNotification(const CastleSkinSettingsId& skin);
    void SetSkinsSeen(); // all that are offered now: others get their badge when they come
    CastleSkinEventData GetCastleEventData(const CastleSkinLiveOpsSetting& skin) const;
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
    void OnSlowUpdate(float time) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }
    void AddMissingRecords();
    void OnUnlockItemChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff);
    bool IsOffered(const CastleSkinSetting& skin) const; // at this time of the year
    void KeepCurrentEvents(std::vector<CastleSkinSettingsId>& skins) const;
    eng::DateTime EventStart(const CastleSkinSetting& skin) const; // for ever without one

    const CastleCommonSetting* m_Common = nullptr;
    const CastleSkinSettingCollection* m_Skins = nullptr;
    WallData* m_CastleData = nullptr;
    std::unique_ptr<CastleIncome> m_Income;
    bool m_GameplayRunning = false;
};

} // namespace Corvane
