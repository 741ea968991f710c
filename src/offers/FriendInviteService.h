#pragma once

#include "battle/run/BetweenRuns.h"
#include "core/Messages.h"
#include "framework/Condition.h"
#include "inventory/InventoryItemCreateData.h"
#include "ui/UiIds.h"

namespace Corvane {

inline const MessageChannel<> FRIEND_INVITE_SENT("FriendInviteSent", 10);

class FriendInviteSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(FriendInviteSetting, SettingObject)
public:
    FIELD(std::unique_ptr<Corvane::Condition>, Condition); // whether friends may be invited
    FIELD(std::unique_ptr<Corvane::Condition>, TimeCondition); // a window: one reward in each
    FIELD(InventoryItemCreateData, m_InviteReward);
    FIELD(ScenerySettingId, FriendInviteScenery);
};

/// Rewards the player for inviting a friend, once in a while.
class FriendInviteService final : public BetweenRuns {
public:
    bool CanSendInvite() const;
    bool HasReward() const;
    void SendInvite();

private:
    void UpdateBetweenRuns() override;
    void ClaimReward();
};

} // namespace Corvane
