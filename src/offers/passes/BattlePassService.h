#pragma once

#include "battle/run/BetweenRuns.h"
#include "engine/objects/Callback.h"
#include "inventory/RewardInfo.h"
#include "offers/passes/BattlePassUserData.h"

namespace Corvane {

/// Takes the player through the seasons of the battle passes.
class BattlePassService final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    std::vector<BattlePassVendorSettingId> GetRunning() const; // in the order of the settings
    /// The present season; none before the first one.
    const BattlePassVendorData* GetSeason(const BattlePassVendorSettingId& vendor) const;
    std::string GetSeasonName(const BattlePassVendorSettingId& vendor) const;
    bool IsPassUnlocked(const BattlePassSettingId& pass) const;
    RewardState GetSlotState(
        const BattlePassVendorSettingId& vendor, const BattlePassSettingId& pass, int level) const;
    bool HasRewardsToClaim(const BattlePassVendorSettingId& vendor) const;
    bool HasAnyRewardsToClaim() const;

    // Empty answers: there was nothing.
    RewardInfo ClaimReward(
        const BattlePassVendorSettingId& vendor, const BattlePassSettingId& pass, int level);
    RewardInfo ClaimAllRewards(const BattlePassVendorSettingId& vendor);
    RewardInfo ClaimUnclaimedRewards(); // of seasons that are over
    bool HasUnclaimedRewards() const { return HasKnownItems(Saved().m_UnclaimedRewards); }

    bool CanUserManualReset(const BattlePassVendorSettingId& vendor) const;
    void ResetManually(const BattlePassVendorSettingId& vendor); // what is unclaimed waits with KeepReady's

    eng::Notice<> Changed;

private:
    void UpdateBetweenRuns() override;
    void OnDeed(const Deed& deed);
    // True: it has more than before.
    bool Add(BattlePassVendorData& season, const Deed& deed) const;
    bool Reach(BattlePassVendorData& season, int measured) const;
    bool Update(const BattlePassVendorSettingId& vendor); // true: something has changed
    void StartSeason(const BattlePassVendorSettingId& vendor, eng::DateTime now);
    void SetPeriod(BattlePassVendorData& season, eng::DateTime now);
    void ResetPasses(const BattlePassVendorSetting& vendor);
    /// By its level, and a pass that the player has.
    bool IsEarned(
        const BattlePassVendorSettingId& vendor, const BattlePassSettingId& pass, size_t level) const;
    ItemList TakeReady(const BattlePassVendorSettingId& vendor);
    void KeepReady(const BattlePassVendorSettingId& vendor); // for the player to claim later
    BattlePassUserData& Saved() const { return UserData<BattlePassUserData>(); }
};

} // namespace Corvane
