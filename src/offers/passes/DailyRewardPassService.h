#pragma once

#include "battle/run/BetweenRuns.h"
#include "engine/objects/Callback.h"
#include "inventory/RewardInfo.h"
#include "offers/passes/DailyRewardPassSetting.h"

namespace Corvane {

ENUMERATION(DailyRewardPassTierState, NotAvailable, // its day has yet to come
    SignIn, // the player is there today
    Buy, // or wasn't, and may pay for it
    Claim, Signed)

/// Lets the player sign in each day for its rewards.
class DailyRewardPassService final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    bool IsActive() const;
    bool IsRewardReadyToClaim() const;
    DailyRewardPassTierState GetTierState(size_t tier) const;
    RewardState GetSlotState(size_t tier, size_t slot) const;
    bool HasPaidReward(size_t slot) const; // or the column is free
    eng::DateTime GetEndTime() const { return Saved().m_EndDate; }

    /// Signs in, pays for a missed day or claims what is left, as its state wants it. Empty: it can't be
    /// done.
    RewardInfo TakeTier(size_t tier);

    eng::Notice<> Changed;

private:
    void UpdateBetweenRuns() override;
    void OnDelivered(const ShopProductSettingsId& product);
    void StartPeriod(eng::DateTime now);
    void EndPaidColumns();
    bool IsReady(size_t tier) const; // without a price
    bool HasSomethingToClaim(size_t tier) const;
    ItemList Unlock(size_t tier); // what that brings
    const DailyRewardPassSetting& Pass() const { return Settings<DailyRewardPassSetting>(); }
    DailyRewardPassUserData& Saved() const { return UserData<DailyRewardPassUserData>(); }
};

} // namespace Corvane
