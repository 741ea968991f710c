#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/render/Palette.h"
#include "framework/ITimeCondition.h"
#include "framework/commands/BaseCommandSetup.h"
#include "inbox/messages/CustomRewardSetting.h"
#include "ui/LocalizedTermId.h"
#include "ui/UiIds.h"

#include <optional>

namespace Corvane {

/// A letter to the players, and when they get it.
class MessageSetting final : public SettingObject {
    DESCRIBED(MessageSetting, SettingObject)
public:
    FIELD(bool, MessageEnabled) = true;
    FIELD(LocalizedTermId, m_Title);
    FIELD(LocalizedTermId, m_ShortDescription); // a few words for the list
    FIELD(LocalizedTermId, m_Description);
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(eng::Hue, m_Hue) = "common"; // of the icon's ground
    FIELD(eng::AssetAddress, m_BackgroundImage); // above the text; may be none
    FIELD(eng::AssetAddress, m_DetailWidgetTemplate); // a page of its own, with a MessageDetailWidget
    FIELD(eng::AssetAddress, OverviewItemTemplate); // a row of its own in the list, with a MessageRowWidget

    FIELD(ItemList, m_Rewards); // the gift that it brings
    FIELD(CustomRewardSettingId, m_CustomRewardsSettingId); // more of them; may be none
    FIELD(std::unique_ptr<Condition>, RewardCondition); // asked once, when it arrives; none: they are for all

    FIELD(BaseCommandSetup, StartUpCommand); // lets it arrive; a repeatable one also after it has gone
    FIELD(std::unique_ptr<Condition>, TimeCondition); // an ITimeCondition in UTC: it arrives only then
    FIELD(eng::TimeSpan, Lifetime) = eng::TimeSpan::ofDays(30); // from its arrival on, without TimeCondition
    FIELD(eng::DateTime, m_UpdateDate); // UTC; when it came out, if no publication time tells that

    FIELD(BaseCommandSetup, AnnouncementCommand); // opens it by itself; without events it never does
    FIELD(bool, AnnounceOnlyUnread) = true;

    bool HasRewards() const { return !m_Rewards.empty() || !m_CustomRewardsSettingId.IsEmpty(); }
    bool CanAnnounce() const { return MessageEnabled && !AnnouncementCommand.Events.empty(); }
    /// The time in UTC that it has if it arrives now; none when it can't arrive.
    std::optional<ITimeCondition::Window> GetStay(const IContext& context) const;
    /// The start of its publication time; none without one.
    std::optional<eng::DateTime> GetPublicationUtc(const IContext& context) const;
    eng::DateTime GetReleaseUtc(const IContext& context) const
    {
        return GetPublicationUtc(context).value_or(m_UpdateDate);
    }
};

using MessageSettingId = SettingsID<MessageSetting>;

class MessageCenterGroupSetting final : public SettingsCollection<MessageSetting> {
    DESCRIBED(MessageCenterGroupSetting, SettingsCollection<MessageSetting>)
public:
    FIELD(bool, AnnounceOnlyLatest) = false; // older ones wait in the list
};

class MessageCenterSettingCollection final : public SettingsCollection<MessageCenterGroupSetting> {
    DESCRIBED(MessageCenterSettingCollection, SettingsCollection<MessageCenterGroupSetting>)
public:
    FIELD(ScenerySettingId, m_MessageDetailScreenSettingId); // shows one message
};

} // namespace Corvane
