/*
 * Plans the reminders that the device shows when their time comes. There are two kinds: those made
 * by CreateNotification, which are stored in NotificationsData and posted again by PlanAnew, and
 * the game's own, which are worked out from the settings each time. Permission is asked for first,
 * then OnStart fetches the data that the other methods need. Nothing is posted unless the device
 * allows it and the player wants it, but stored reminders are kept meanwhile.
 */
#include "inbox/reminders/DeviceNotificationService.h"

#include "core/During.h"
#include "engine/data/Clock.h"
#include "engine/text/Texts.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inbox/reminders/NotificationSettings.h"
#include "inbox/reminders/NotificationsData.h"
#include "platform/INotificationProvider.h"
#include "ui/dialogs/IDialogService.h"
#include "userdata/time/ITimeService.h"

#include <algorithm>

namespace Corvane {

namespace {

const RegisterService<DeviceNotificationService> Registered;

// Stored reminders count up from 0 in NextId, so the two ranges stay apart below this number.
constexpr int FirstGameId = 1'000'000; // of those that each start plans anew; nobody keeps them

// A function of its own, since a coroutine keeps its parameters but not the captures of a lambda
// that started it. The shared flag outlives whichever side ends first.
eng::Task<> Ask(INotificationProvider& provider, std::shared_ptr<bool> isAllowed)
{
    *isAllowed = co_await provider.AskPermission();
}

} // namespace

eng::Task<> DeviceNotificationService::InitializeAsync(IContext& context)
{
    m_IsAllowed = co_await AskPermission();
}

eng::Task<bool> DeviceNotificationService::AskPermission()
{
    // Stays false if the dialog ends without asking.
    const auto isAllowed = std::make_shared<bool>(false);
    co_await Service<IDialogService>().StartAction("NotificationPermission",
        [&provider = Service<INotificationProvider>(), isAllowed] { return Ask(provider, isAllowed); });
    co_return *isAllowed;
}

void DeviceNotificationService::OnStart(IContext& context)
{
    m_Data = context.UserData().Require<NotificationsData>();
    // Permission can only take away here: a player who switched reminders off keeps them off
    // although the device allows them.
    m_Data->IsEnabled &= m_IsAllowed;
    // Posted texts are already translated, so a new language means posting them again.
    eng::Texts::current().languageChanged.add({this, &DeviceNotificationService::PlanAnew});
    Service<ITimeService>().CaughtUp.add({this, &DeviceNotificationService::OnCaughtUp});
    PlanAnew();
}

bool DeviceNotificationService::IsEnabled() const
{
    // The data is missing until OnStart has run.
    return m_IsAllowed && m_Data && m_Data->IsEnabled;
}

void DeviceNotificationService::SetNotificationState(bool enabled)
{
    m_Data->IsEnabled = enabled;
    m_Data->MarkAsDirty();
    // While a question is open no second one is asked; the running Enable reads the player's
    // latest choice when it ends.
    if (enabled && !m_IsAsking)
        eng::detach(Enable());
    else if (!enabled && m_IsAllowed)
        Service<INotificationProvider>()
            .CancelAll(); // what was planned is kept, should the player think better of it
}

eng::Task<> DeviceNotificationService::Enable()
{
    const eng::CancelToken life = eng::life(lifeMark());
    const eng::Subscription asking = During(m_IsAsking, *this);
    const bool isAllowed = m_IsAllowed || co_await AskPermission();
    // The service may be gone after the wait, so this comes before any member is touched.
    life.throwIfCancelled();
    m_IsAllowed = isAllowed;
    // The player may have switched reminders off during the question. Then the permission is
    // remembered but nothing is planned. After a refusal the switch goes back to off.
    if (m_IsAllowed && m_Data->IsEnabled)
        co_return PlanAnew();
    m_Data->IsEnabled = false;
    m_Data->MarkAsDirty();
}

// --- planning

void DeviceNotificationService::PlanAnew()
{
    Service<INotificationProvider>().CancelAll();
    const eng::DateTime soon
        = Service<ITimeService>().Now() + Settings<DeviceNotificationSettingCollection>().MinResetTimeOffset;
    // Drops what is over or due too soon: at 12:00 with an offset of 10 minutes, 12:05 goes and
    // 12:10 stays. This happens even while reminders are off.
    std::erase_if(m_Data->m_Notifications,
        [&](const DeviceNotificationUserData& planned) { return planned.End < soon; });
    m_Data->MarkAsDirty();
    if (!IsEnabled())
        return;
    const auto open = [this](const NotificationChannelSetting& channel) {
        Service<INotificationProvider>().RegisterChannel({channel.ChannelId, channel.ChannelName,
            channel.Description, static_cast<int>(channel.m_Importance)});
    };
    open(NotificationChannelSetting()); // for reminders that name none
    const auto& channels = Settings<NotificationChannelSettingCollection>();
    for (size_t i = 0; i < channels.GetChildCount(); ++i)
        open(channels[i]);
    // Reminders whose setting isn't known stay stored without being posted; known ones that the
    // provider doesn't take are dropped. The channels are registered before this, as each notice
    // names one.
    std::erase_if(m_Data->m_Notifications, [&](const DeviceNotificationUserData& planned) {
        return planned.Id.IsKnown() && !Post(*planned.Id, planned.End, planned.SysId);
    });
    PlanGameNotifications();
}

/// Who never ends the game, and only puts it aside, plays every day, too.
void DeviceNotificationService::OnAppGamePause(bool isPaused)
{
    // A pause may end before OnStart has set the data.
    if (!isPaused && m_Data && IsEnabled())
        PlanGameNotifications();
}

void DeviceNotificationService::PlanGameNotifications()
{
    const eng::DateTime now = Service<ITimeService>().Now();
    int next = FirstGameId;
    for (const NotificationSettingId& one :
        Settings<DeviceNotificationSettingCollection>().GameNotifications) {
        // Counted before the validity check, so an invalid entry uses up its number too: the third
        // entry has 1,000,002 whatever the others are.
        const int id = next++; // always the same, so that each replaces its own
        if (!one.IsValid())
            continue;
        const NotificationSetting& setting = *one.GetSettings();
        // An offset of 18 hours from the start of the day means 18:00 today, and at 20:00 it is
        // skipped as past. Counted from now, it would be 14:00 tomorrow.
        const eng::DateTime time = (setting.TimeOffsetFromStartOfDay ? now.date() : now) + setting.TimeOffSet;
        if (time >= now)
            Post(setting, time, id);
    }
}

void DeviceNotificationService::CreateNotification(const NotificationSettingId& id, eng::DateTime utc)
{
    if (!id.IsValid())
        return;
    const NotificationSetting& setting = *id.GetSettings();
    DeviceNotificationUserData planned;
    planned.Id = id;
    const eng::TimeSpan here = eng::zoneOffset(eng::now()); // the game's own follows a journey only later
    // WakingTime works in the device's local time, the stored end in the game's. For 21:00 UTC, a
    // device at +2 and a game at +1, it is given 23:00; if it answers 09:00, that is 07:00 UTC and
    // is stored as 08:00.
    planned.End = setting.WakingTime(utc + here) - here + Service<ITimeService>().TimeZoneOffset();
    planned.SysId = NextId();
    // A time that has passed or a failed post leaves nothing stored.
    const bool isPlanned = planned.End >= Service<ITimeService>().Now()
        && (!IsEnabled() || Post(setting, planned.End, planned.SysId)); // kept for when they are wanted
    if (!isPlanned)
        return;
    m_Data->m_Notifications.push_back(planned);
    m_Data->MarkAsDirty();
}

void DeviceNotificationService::CancelNotifications(const NotificationSettingId& id)
{
    const auto cancelled
        = std::erase_if(m_Data->m_Notifications, [&](const DeviceNotificationUserData& planned) {
              if (planned.Id != id)
                  return false;
              Service<INotificationProvider>().Cancel(planned.SysId);
              return true;
          });
    if (cancelled > 0)
        m_Data->MarkAsDirty();
}

bool DeviceNotificationService::IsNotificationPlanned(const NotificationSettingId& id) const
{
    return std::ranges::any_of(
        m_Data->m_Notifications, [&](const DeviceNotificationUserData& planned) { return planned.Id == id; });
}

bool DeviceNotificationService::Post(const NotificationSetting& setting, eng::DateTime local, int id) const
{
    const TitleDescriptionPair texts = setting.GetTitleAndDescription();
    DeviceNotice notice;
    notice.Title = texts.Title.GetTranslation();
    notice.Text = texts.Description.GetTranslation();
    notice.SmallIcon = setting.SmallIconId;
    notice.LargeIcon = setting.LargeIconId;
    notice.Channel
        = setting.ChannelId.IsEmpty() ? NotificationChannelSetting().ChannelId : setting.ChannelId->ChannelId;
    // Only the time left is carried over: if the game's clock says 12:00 and the device's 12:05, a
    // reminder for 15:00 is posted for 15:05.
    notice.Time = eng::now() + (local - Service<ITimeService>().Now()); // the device goes by its own clock
    return Service<INotificationProvider>().Post(id, notice);
}

int DeviceNotificationService::NextId() const
{
    // One more than the highest number stored, or 0 for an empty list: 0 and 3 give 4, so gaps
    // aren't filled.
    int id = 0;
    for (const DeviceNotificationUserData& planned : m_Data->m_Notifications)
        id = std::max(id, planned.SysId + 1);
    return id;
}

} // namespace Corvane
