#pragma once

#include "device/DeviceIds.h"
#include "engine/data/DateTime.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

ENUMERATION(NoticeImportance, None = 0, Low = 2, Default = 3, High = 4)

/// What players can switch off by itself in their system's settings.
class NotificationChannelSetting final : public SettingObject {
    DESCRIBED(NotificationChannelSetting, SettingObject)
public:
    FIELD(std::string, ChannelId) = "Game_Basic";
    FIELD(std::string, ChannelName) = "Game";
    FIELD(std::string, Description) = "Game Default Notifications";
    FIELD(NoticeImportance, m_Importance) = NoticeImportance::Default;
};

using NotificationChannelSettingId = SettingsID<NotificationChannelSetting>;

struct TitleDescriptionPair {
    DESCRIBED(TitleDescriptionPair)
    FIELD(LocalizedTermId, Title);
    FIELD(LocalizedTermId, Description);
};

/// One kind of reminder.
class NotificationSetting final : public SettingObject {
    DESCRIBED(NotificationSetting, SettingObject)
public:
    FIELD(NotificationChannelSettingId, ChannelId);
    FIELD(LocalizedTermId, Title) = LocalizedTermId("REMINDER_QUIET_TITLE"); // devices show none without
    FIELD(LocalizedTermId, Text) = LocalizedTermId("REMINDER_QUIET");
    FIELD(std::vector<TitleDescriptionPair>, RandomTitleDescriptionPair); // chance picks one of them instead
    FIELD(bool, TimeOffsetFromStartOfDay)
        = false; // of those that each start plans: from midnight, not from now
    FIELD(eng::TimeSpan, TimeOffSet);
    FIELD(std::string, SmallIconId);
    FIELD(std::string, LargeIconId);
    FIELD(eng::TimeSpan, ClampedTimeMin) = eng::TimeSpan::ofHours(7); // of the day: nobody is woken
    FIELD(eng::TimeSpan, ClampedTimeMax) = eng::TimeSpan::ofHours(22);

    TitleDescriptionPair GetTitleAndDescription() const;
    /// The same time, or the next one at which players are awake. Both local.
    eng::DateTime WakingTime(eng::DateTime time) const;
};

class NotificationChannelSettingCollection final : public SettingsCollection<NotificationChannelSetting> {
    DESCRIBED(NotificationChannelSettingCollection, SettingsCollection<NotificationChannelSetting>)
};

class DeviceNotificationSettingCollection final : public SettingsCollection<NotificationSetting> {
    DESCRIBED(DeviceNotificationSettingCollection, SettingsCollection<NotificationSetting>)
public:
    FIELD(std::vector<NotificationSettingId>, GameNotifications); // planned anew at each start
    FIELD(eng::TimeSpan, MinResetTimeOffset)
        = eng::TimeSpan::ofMinutes(5); // who starts needs none that is nearer
};

} // namespace Corvane
