#pragma once

#include "engine/render/Palette.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"
#include "ui/UiIds.h"

namespace Corvane {

/// A kind of event in the calendar: all of one kind have its colour and follow each other in its rows.
class EventCalendarGroupSetting final : public SettingObject {
    DESCRIBED(EventCalendarGroupSetting, SettingObject)
public:
    FIELD(LocalizedTermId, GroupName);
    FIELD(int, Priority) = 0; // the highest one is on top
    FIELD(eng::Hue, GroupHue) = "sky"; // of the palette
};

class EventCalendarGroupSettingsCollection final : public SettingsCollection<EventCalendarGroupSetting> {
    DESCRIBED(EventCalendarGroupSettingsCollection, SettingsCollection<EventCalendarGroupSetting>)
};

class EventCalendarCommonSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(EventCalendarCommonSettings, SettingObject)
public:
    FIELD(int, MaxDaysToShow) = 14;
    FIELD(int, DaysBackToShow) = 3; // of them
    FIELD(ScenerySettingId, DetailSceneryId); // tells of one that can't be opened now
};

} // namespace Corvane
