#pragma once

#include "core/Lifecycle.h"
#include "engine/data/DateTime.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"
#include "inventory/RewardInfo.h"

#include <optional>

namespace Corvane {

/// The jeweller's crystal: free, every so often. A few times a day players may pay to have it at once.
class RefineCrystalService final : public ISlowUpdate, public IGameplayState, public UsesContext {
public:
    void OnSlowUpdate(float time) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }

    bool IsUnlocked() const;
    bool IsReadyToClaim() const;
    std::optional<RewardInfo> ClaimRefineCrystal(); // none: it isn't ready
    eng::DateTime GetRechargeTime() const; // UTC: when the next one is

    int GetChargesLeft() const; // how often the next call may still be paid for today
    eng::DateTime GetFinishNowTime() const; // UTC: when there are new ones
    bool FinishGemRecharge(); // false: nothing has changed
    InventoryItemCreateData GetFinishNowPrice() const;

    eng::Notice<> Changed;

private:
    bool m_GameplayRunning = false;
};

} // namespace Corvane
