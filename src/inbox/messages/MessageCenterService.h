#pragma once

#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/UsesContext.h"
#include "inbox/messages/MessagesData.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

class UserDocument;

/// The letters that the game itself brings. They arrive by commands, may hold a reward, and go at the first
/// start after their time.
class MessageCenterService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    std::vector<MessageSettingId> GetMessages() const; // that have arrived and not gone, the newest first
    eng::DateTime GetDateUtc(const MessageSettingId& message) const; // when it came out or arrived
    eng::DateTime GetExpiryUtc(const MessageSettingId& message) const;
    bool IsNew(const MessageSettingId& message) const; // the player hasn't seen it
    bool HasReward(const MessageSettingId& message) const; // that the player can claim
    ItemList GetRewards(const MessageSettingId& message) const;
    bool HasAnyNotification() const;
    std::optional<MessageSettingId> GetNewestGift() const; // the message whose reward waits

    bool CanActivate(const MessageSettingId& message) const;
    void Activate(const MessageSettingId& message); // it arrives
    bool CanAnnounce(const MessageSettingId& message) const;
    eng::Task<> ShowMessage(MessageSettingId message); // until the player has closed it

    void MarkAsSeen(const MessageSettingId& message);
    /// None when there is nothing to claim, or not any more.
    std::optional<RewardInfo> ClaimReward(const MessageSettingId& message);

    eng::Notice<> Changed;

private:
    /// None unless it has arrived and not gone.
    MessageData* FindActive(const MessageSettingId& message) const;
    const MessageSetting* GetLatestAnnouncement(const MessageCenterGroupSetting& group) const;
    void Save();
    void TakeOver(const UserDocument& replaced);
    void MarkExpired() const;
    void RegisterCommands() const;
};

} // namespace Corvane
