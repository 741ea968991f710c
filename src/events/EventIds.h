#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using EventeryEventSettingId = SettingsID<class EventeryEventSetting>;
using EventeryGroupSettingId = SettingsID<class EventeryEventsGroup>;
using EventSchedulerSettingId = SettingsID<class EventSchedulerSettings>;
using EventSchedulerGroupSettingId = SettingsID<class EventSchedulerGroup>;
using EventCalendarGroupSettingId = SettingsID<class EventCalendarGroupSetting>;

} // namespace Corvane
