#pragma once

#include "quests/system/QuestIds.h"
#include "settings/SettingsCollection.h"
#include "tutorial/TutorialDataModifier.h"
#include "ui/UiIds.h"

namespace Corvane {

/// One stop on the way to where a quest can be done.
struct NavigationStep {
    DESCRIBED(NavigationStep)
    FIELD(ScenerySettingId, m_Scenery);
    FIELD(TutorialMods, m_SceneryMods); // get it ready
    FIELD(SettingsID<SettingObject>, m_Thing); // is brought into view and pointed at; none: that of the quest
    FIELD(std::vector<std::string>, m_Targets); // otherwise the first of these elements that can be seen
};

/// A way that several quests may share. The game shows its first stop; to the others the player goes himself.
class QuestNavigationSetting final : public SettingObject {
    DESCRIBED(QuestNavigationSetting, SettingObject)
public:
    FIELD(std::vector<NavigationStep>, m_Steps);
};

class QuestNavigationSettingCollection final : public SettingsCollection<QuestNavigationSetting> {
    DESCRIBED(QuestNavigationSettingCollection, SettingsCollection<QuestNavigationSetting>)
};

} // namespace Corvane
