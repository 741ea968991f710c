#pragma once

#include "settings/GuidReference.h"
#include "settings/SettingsCollection.h"
#include "ui/UiIds.h"

namespace Corvane {

/// The events that a scenery raises. Each may be empty.
struct SceneryEvents {
    DESCRIBED(SceneryEvents)
    FIELD(ScenerySettingId, SceneryId);
    FIELD(CommandEventId, FirstShowEvent); // it's the first one of the game
    FIELD(CommandEventId, ShowEvent); // it came to the top, also when the one above it was closed
    FIELD(CommandEventId, HideEvent); // it was closed
};

class GeneralCommandSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(GeneralCommandSetting, SettingObject)
public:
    FIELD(std::vector<SceneryEvents>, m_ScenerySetup);
    FIELD(CommandEventId, m_RewardCollectedCommandEventId); // a building's finds were taken; may be empty

    CommandEventId GetEvent(const ScenerySettingId& sceneryId, CommandEventId SceneryEvents::* event) const
    {
        for (const SceneryEvents& row : m_ScenerySetup)
            if (row.SceneryId == sceneryId && (row.*event).IsValid())
                return row.*event;
        return {};
    }
};

/// Names the events for those who pick one.
class CommandEventSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(CommandEventSetting, SettingObject)
public:
    FIELD(std::vector<GuidRefRecord>, m_Guids);
};

} // namespace Corvane
