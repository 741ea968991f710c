#pragma once

#include "framework/commands/BaseCommandSetup.h"
#include "settings/SettingsCollection.h"
#include "tutorial/steps/TutorialStepSetting.h"
#include "ui/UiIds.h"

namespace Corvane {

/// One tutorial: when it comes, and its steps in their order.
class TutorialSetting final : public SettingsCollection<TutorialStepSetting> {
    DESCRIBED(TutorialSetting, SettingsCollection<TutorialStepSetting>)
public:
    FIELD(bool, CmdEnabled) = true;
    FIELD(ScenerySettingId, m_Scenery); // it comes with each showing of this one, until it's finished
    FIELD(BaseCommandSetup, m_StartUpCmdSetup); // may add a condition, or events where there is no scenery
    /// Asked when the game starts. Who doesn't need it then never sees it: it counts as finished.
    FIELD(std::unique_ptr<Condition>, ActivationCondition);
    FIELD(bool, m_SaveStepByStep) = true; // who leaves in the middle goes on behind the last finished step
    FIELD(bool, m_IgnoreUnimportant) = false; // finished as soon as no important step is left
    FIELD(TutorialMods, InitMods); // before the first step
    FIELD(TutorialMods, EndMods); // at the end, also after a failure
};

class TutorialCmdSettingCollection final : public SettingsCollection<TutorialSetting> {
    DESCRIBED(TutorialCmdSettingCollection, SettingsCollection<TutorialSetting>)
};

class TutorialCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(TutorialCommonSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, OverlayManager); // its root has a TutorialOverlayManager
};

} // namespace Corvane
