#pragma once

#include "device/DeviceIds.h"
#include "engine/assets/AssetRef.h"
#include "events/EventIds.h"
#include "framework/Condition.h"
#include "framework/ITimeCondition.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"
#include "ui/UiIds.h"
#include "ui/conditions/ConditionWrapperSetting.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

class BaseEventeryEventBehaviour;

/// A live event. Each kind has a class of its own, which makes the event's behaviour. It runs when a group
/// names it and its time has come, or when a scheduler says so.
class EventeryEventSetting : public SettingObject {
    DESCRIBED(EventeryEventSetting, SettingObject)
public:
    FIELD(bool, EventEnabled) = true;
    FIELD(std::shared_ptr<Condition>, ActivateCondition); // must hold when it starts; none: always
    FIELD(std::shared_ptr<Condition>, TimeCondition); // its runs, unless a scheduler has them
    FIELD(TimeZoneType, TimeType) = TimeZoneType::Pst; // the event's clock: all its times are told by it
    FIELD(NotificationSettingId, m_NotificationId); // tells of its start; only yearly events
    FIELD(InventorySource, m_InventorySource); // its name in statistics: each event has its own

    // --- in lists and in the calendar
    FIELD(LocalizedTermId, m_EventName);
    FIELD(LocalizedTermId, m_CalendarDescription);
    FIELD(LocalizedTermId, m_ChallengesDescription); // a few words
    FIELD(eng::AssetAddress, m_EventCalendarIcon);
    FIELD(eng::AssetAddress, m_ChallengesBanner); // none: the icon
    FIELD(EventCalendarGroupSettingId, m_EventCalendarGroupSettingId); // none: not in the calendar
    FIELD(SettingsID<LocalizedConditionWrapperSetting>, m_CalendarUnlockCondition);
    FIELD(ScenerySettingId, m_EventScenery); // opened from lists; none: the screen of the group
    FIELD(EventeryGroupSettingId, m_EventGroupId);

    virtual std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const = 0;
    virtual ItemList GetTopRewards() const { return {}; } // that players may look forward to
    virtual bool EndsForGood() const { return false; } // after one run there is no other

    /// The run of the time condition that holds this moment of the event's clock, or the next one. A
    /// condition that is missing, or knows no times, has an empty run.
    ITimeCondition::Window GetNextWindow(eng::DateTime now, const IContext& context) const;
};

/// A screen with events, which are tried together.
class EventeryEventsGroup : public SettingObject {
    DESCRIBED(EventeryEventsGroup, SettingObject)
public:
    FIELD(bool, Enabled) = true;
    FIELD(LocalizedTermId, GroupName); // lists name it instead of its events; empty: each is listed
    FIELD(bool, ShowFutureEvents) = true; // in the calendar
    FIELD(std::vector<EventeryEventSettingId>, Events);
    FIELD(ScenerySettingId, GroupSceneryId); // the screen that opens its events
    FIELD(std::shared_ptr<Condition>, UnlockCondition); // none: open to all
    FIELD(SettingsID<LocalizedConditionWrapperSetting>,
        m_CalendarUnlockCondition); // its words; none: an event's
};

class EventeryEventSettingCollection final : public SettingsCollection<EventeryEventSetting> {
    DESCRIBED(EventeryEventSettingCollection, SettingsCollection<EventeryEventSetting>)
};

class EventeryGroupSettingCollection final : public SettingsCollection<EventeryEventsGroup> {
    DESCRIBED(EventeryGroupSettingCollection, SettingsCollection<EventeryEventsGroup>)
};

} // namespace Corvane
