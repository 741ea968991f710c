#pragma once

#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"
#include "inventory/RewardInfo.h"
#include "offers/RewardState.h"
#include "offers/passes/DailyRewardPassSetting.h"

namespace Corvane {

ENUMERATION(DailyRewardPassTierState, NotAvailable, // its day has yet to come
    SignIn, // the player is there today
    Buy, // or wasn't, and may pay for it
    Claim, Signed)

/// Lets the player sign in each day for its rewards.
class DailyRewardPassService final : public IStarteableWithContext,
                                     public ISlowUpdate,
                                     public IGameplayState,
                                     public UsesContext {
public:
    void OnStart(IContext&) override { OnSlowUpdate(0); }
    void OnSlowUpdate(float time) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }

    bool IsActive() const;
    bool IsRewardReadyToClaim() const;
    DailyRewardPassTierState GetTierState(size_t tier) const;
    RewardState GetSlotState(size_t tier, size_t slot) const;
    bool HasPaidReward(size_t slot) const; // or the column is free
    eng::DateTime GetEndTime() const { return Saved().m_EndDate; }

    /// Signs in, pays for a missed day or claims what is left, as its state wants it. Empty: it can't be
    /// done.
    enum class UnlockPrice { Due, Paid }; // of a day that was missed
    RewardInfo TakeTier(size_t tier, UnlockPrice unlock = UnlockPrice::Due);

    eng::Notice<> Changed;

private:
    void StartPeriod(eng::DateTime now);
    bool HasSomethingToClaim(size_t tier) const;
    const DailyRewardPassSetting& Pass() const { return Settings<DailyRewardPassSetting>(); }
    DailyRewardPassUserData& Saved() const { return UserData<DailyRewardPassUserData>(); }

    bool m_GameplayRunning = false;
};

} // namespace Corvane
