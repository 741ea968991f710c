#include "inbox/messages/MessageCenterService.h"

#include "core/Deadline.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "inbox/messages/MessageCommands.h"
#include "inbox/messages/MessageOnScreen.h"
#include "inventory/IInventoryController.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IUser.h"
#include "userdata/KnownRecords.h"
#include "userdata/UserDocument.h"
#include "userdata/time/ITimeService.h"

#include <algorithm>

namespace Corvane {

namespace {

const RegisterService<MessageCenterService> Registered;

template <class Call> void ForEachMessage(const MessageCenterSettingCollection& groups, Call&& call)
{
    for (size_t group = 0; group < groups.GetChildCount(); ++group)
        for (size_t i = 0; i < groups[group].GetChildCount(); ++i)
            call(groups[group][i]);
}

} // namespace

// --- start

void MessageCenterService::OnStart(IContext&)
{
    MarkExpired();
    RegisterCommands();
    Service<IReplacedSaves>().SaveReplaced.add({this, &MessageCenterService::TakeOver});
}

void MessageCenterService::MarkExpired() const
{
    auto& saved = UserData<MessagesData>();
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    for (MessageData& message : saved.m_MessageData)
        if (message.m_ExpiresAtUtc <= now)
            message.Data.IsExpired = 1;
    saved.MarkAsDirty();
}

void MessageCenterService::RegisterCommands() const
{
    auto& commands = Service<ICommandService>();
    ForEachMessage(Settings<MessageCenterSettingCollection>(), [&](const MessageSetting& message) {
        if (message.MessageEnabled && !message.StartUpCommand.Events.empty())
            commands.RegisterCommand(std::make_shared<StartUpMessageCommand>(message));
        if (message.CanAnnounce())
            commands.RegisterCommand(std::make_shared<AnnouncementMessageCommand>(message));
    });
}

// --- what has arrived

MessageData* MessageCenterService::FindActive(const MessageSettingId& message) const
{
    MessageData* data = UserData<MessagesData>().Find(message);
    const bool isKnown = message.IsKnown(); // else another version of the game has it
    return data && isKnown && data->Data.IsExpired != 1 && message->MessageEnabled ? data : nullptr;
}

std::vector<MessageSettingId> MessageCenterService::GetMessages() const
{
    std::vector<MessageSettingId> messages;
    for (const MessageData& data : UserData<MessagesData>().m_MessageData)
        if (FindActive(data.m_MessageSettingId))
            messages.push_back(data.m_MessageSettingId);
    std::ranges::sort(messages, std::greater(), [this](const MessageSettingId& message) {
        return std::pair(GetDateUtc(message), message.GetGuid());
    });
    return messages;
}

eng::DateTime MessageCenterService::GetDateUtc(const MessageSettingId& message) const
{
    const MessageData* data = FindActive(message);
    return message->GetPublicationUtc(Context()).value_or(
        data ? data->m_ActivatedAtUtc : eng::DateTime::min());
}

eng::DateTime MessageCenterService::GetExpiryUtc(const MessageSettingId& message) const
{
    const MessageData* data = FindActive(message);
    return data ? data->m_ExpiresAtUtc : eng::DateTime::min();
}

bool MessageCenterService::IsNew(const MessageSettingId& message) const
{
    const MessageData* data = FindActive(message);
    return data && data->Data.IsSeen != 1;
}

bool MessageCenterService::HasReward(const MessageSettingId& message) const
{
    const MessageData* data = FindActive(message);
    return data && data->m_RewardEligible && data->Data.IsCollected != 1
        && !GetRewards(message).empty(); // some reward only who has done something
}

ItemList MessageCenterService::GetRewards(const MessageSettingId& message) const
{
    ItemList rewards = message->m_Rewards;
    if (!message->m_CustomRewardsSettingId.IsEmpty())
        std::ranges::copy(
            message->m_CustomRewardsSettingId->GetRewards(Context()), std::back_inserter(rewards));
    MergeStackableItems(rewards);
    return rewards;
}

bool MessageCenterService::HasAnyNotification() const
{
    return std::ranges::any_of(UserData<MessagesData>().m_MessageData, [this](const MessageData& data) {
        return IsNew(data.m_MessageSettingId) || HasReward(data.m_MessageSettingId);
    });
}

std::optional<MessageSettingId> MessageCenterService::GetNewestGift() const
{
    const std::vector<MessageSettingId> messages = GetMessages();
    const auto found = std::ranges::find_if(messages, [this](const auto& id) { return HasReward(id); });
    return found == messages.end() ? std::nullopt : std::optional(*found);
}

// --- arrival

bool MessageCenterService::CanActivate(const MessageSettingId& message) const
{
    const MessageData* data = UserData<MessagesData>().Find(message);
    const bool hasGone = data && data->Data.IsExpired == 1 // and not only by the player's new time zone
        && Service<ITimeService>().UtcNow() >= data->m_ExpiresAtUtc + Journey;
    const bool isFree = !data || (hasGone && message->StartUpCommand.Repeatable);
    const auto stay = isFree && message->MessageEnabled ? message->GetStay(Context()) : std::nullopt;
    // A time that live settings have prolonged brings no second gift.
    return stay && (!data || stay->Start >= data->m_ExpiresAtUtc);
}

void MessageCenterService::Activate(const MessageSettingId& message)
{
    if (!CanActivate(message))
        return;
    ChangeRecordOf(UserData<MessagesData>().m_MessageData, &MessageData::m_MessageSettingId, message) = {
        .m_MessageSettingId = message,
        .Data = {},
        .m_RewardEligible = message->HasRewards() && IsTrue(message->RewardCondition.get(), Context()),
        .m_ActivatedAtUtc = Service<ITimeService>().UtcNow(),
        .m_ExpiresAtUtc = message->GetStay(Context())->End,
    };
    Save();
}

void MessageCenterService::Save()
{
    UserData<MessagesData>().Save();
    Changed.tell();
}

// --- announcements

bool MessageCenterService::CanAnnounce(const MessageSettingId& message) const
{
    if (!FindActive(message) || !message->CanAnnounce() || (message->AnnounceOnlyUnread && !IsNew(message)))
        return false;
    const auto& groups = Settings<MessageCenterSettingCollection>();
    for (size_t i = 0; i < groups.GetChildCount(); ++i)
        if (groups[i].AnnounceOnlyLatest && groups[i].Find(message))
            return GetLatestAnnouncement(groups[i]) == message.GetSettings();
    return true;
}

/// Of those that are out, whether or not this player has them.
const MessageSetting* MessageCenterService::GetLatestAnnouncement(
    const MessageCenterGroupSetting& group) const
{
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    const auto rank = [this](const MessageSetting& message) {
        return std::pair(message.GetReleaseUtc(Context()), message.GetGuid());
    };
    const MessageSetting* latest = nullptr;
    for (size_t i = 0; i < group.GetChildCount(); ++i)
        if (group[i].CanAnnounce() && rank(group[i]).first <= now
            && (!latest || rank(group[i]) > rank(*latest)))
            latest = &group[i];
    return latest;
}

eng::Task<> MessageCenterService::ShowMessage(MessageSettingId message)
{
    const ScenerySettingId& screen
        = Settings<MessageCenterSettingCollection>().m_MessageDetailScreenSettingId;
    if (FindActive(message))
        co_await Service<ISceneryService>().Show(screen, {MessageOnScreen(message)}).WaitForHide();
}

// --- what players do with them

void MessageCenterService::MarkAsSeen(const MessageSettingId& message)
{
    if (!IsNew(message))
        return;
    FindActive(message)->Data.IsSeen = 1;
    Save();
}

/// What was taken there is taken here, too: the message may have lapsed meanwhile. Of those that come again
/// one is another if it came after the other had gone.
void MessageCenterService::TakeOver(const UserDocument& replaced)
{
    for (const MessageData& theirs : replaced.GetLocator().Require<MessagesData>()->m_MessageData) {
        const MessageSettingId& id = theirs.m_MessageSettingId;
        if (theirs.Data.IsCollected != 1 || !id.IsKnown())
            continue;
        if (const MessageData* mine = UserData<MessagesData>().Find(id)) {
            const bool comesAgain = id->StartUpCommand.Repeatable;
            const bool isOlder = comesAgain && mine->m_ActivatedAtUtc >= theirs.m_ExpiresAtUtc;
            const bool isNewer = comesAgain && theirs.m_ActivatedAtUtc >= mine->m_ExpiresAtUtc;
            if (isOlder || (mine->Data.IsCollected == 1 && !isNewer))
                continue;
        }
        ChangeRecordOf(UserData<MessagesData>().m_MessageData, &MessageData::m_MessageSettingId, id) = theirs;
        Service<IInventoryController>().ClaimReward(GetRewards(id), InventorySource("inbox", "message"));
        Save();
    }
}

std::optional<RewardInfo> MessageCenterService::ClaimReward(const MessageSettingId& message)
{
    if (!HasReward(message))
        return {};
    RewardInfo reward = Service<IInventoryController>().ClaimReward(
        GetRewards(message), InventorySource("inbox", "message"));
    FindActive(message)->Data.IsCollected = 1;
    Save();
    return reward;
}

} // namespace Corvane
