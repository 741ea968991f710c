#pragma once

#include "castle/CastleIds.h"
#include "castle/raid/RaidSetting.h"
#include "core/Lifecycle.h"
#include "core/Messages.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"

namespace Corvane {

class RaidData;

namespace RaidMessages {
inline const MessageChannel<const StageSettingId&> RAID_USED("RAID_USED", 52);
} // namespace RaidMessages

/// Gives the loot of won stages without a battle to who buys a raid, at prices that rise until the next
/// reset.
class RaidService final : public IStarteableWithContext,
                          public ISlowUpdate,
                          public IGameplayState,
                          public UsesContext {
public:
    void OnStart(IContext& context) override;

    /// The last stage before the first one that still misses a star; none before the first has all.
    StageSettingId GetRaidStage() const;
    bool IsOffered() const; // on the map of the chosen difficulty
    bool IsForSale() const; // offered, and not sold out until the next reset
    ShopProductSettingsId GetCurrentRaidShopProduct(const StageSettingId& stage) const;
    eng::DateTime GetRaidResetTime() const; // UTC
    eng::Notice<> Reset;

private:
    void OnDelivered(const ShopProductSettingsId& product);
    void OnSlowUpdate(float time) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }

    const RaidSetting* m_Settings = nullptr;
    RaidData* m_Data = nullptr;
    bool m_GameplayRunning = false;
};

} // namespace Corvane
