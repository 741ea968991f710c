#pragma once

#include "engine/assets/Asset.h"
#include "engine/objects/Callback.h"
#include "settings/SettingObject.h"
#include "tutorial/TutorialDataModifier.h"
#include "tutorial/overlays/TutorialOverlayData.h"

namespace Corvane {

class BaseTutorialOverlay;

enum class StepIs {
    New,
    Known, // the player finished it before he left: it only brings the screens to where they were
};

/// One step of a tutorial: shows an overlay and waits for the player; then each kind does its own part. One
/// that can't be done throws, which ends the tutorial until its next event.
class TutorialStepSetting : public SettingObject {
    DESCRIBED(TutorialStepSetting, SettingObject)
public:
    FIELD(bool, ImportantStep) = true;
    FIELD(bool, PreLoadOnStart) = false; // the overlay of a first step is there when the game starts
    FIELD(bool, BlockInputToScenery) = true; // false: the player has free hands, but for the back key
    FIELD(TutorialMods, InitMods); // with blocked input, whatever the step allows
    FIELD(TutorialMods, PreProcessMods);
    FIELD(TutorialMods, PostProcessMods);
    FIELD(TutorialMods, EndProcessMods);

protected:
    FIELD(bool, m_UseOverlay) = true;
    FIELD(eng::AssetAddress, m_Overlay); // its root has a BaseTutorialOverlay
    FIELD(std::vector<LocalizedTermId>, m_TutorialTexts);
    FIELD(eng::AssetAddress, m_Picture); // of what is new; none: that of its button
    FIELD(StepMode, m_Mode) = StepMode::WaitForClick;
    FIELD(float, m_WaitTimeSeconds) = 1; // real seconds: tutorials pause the game
    FIELD(bool, m_UseSkipProcess) = true; // false: nothing happens once the player knows it
    FIELD(std::vector<std::string>, m_HideGroups); // as long as the step takes
    FIELD(float, m_HideGroupsAlpha) = 0;

public:
    /// Keep the answer, and the overlay appears without delay. Empty for steps without one.
    eng::Asset<BaseTutorialOverlay> LoadOverlay() const;
    eng::Task<> Process(const IContextProvider& scenes, StepIs is) const;

protected:
    virtual eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const = 0;

    /// Answers the target that the player has tapped: 0 when his time is up or `isDone` holds, -1 when there
    /// was nothing to see. Ends as cancelled when he has gone to another screen.
    using Targets = std::vector<eng::Handle<eng::Rectangle>>;
    eng::Task<int> ShowOverlay(const IContextProvider& scenes, StepIs is, Targets targets = {},
        std::function<bool()> isDone = {}) const;

private:
    eng::Subscription HideGroups(const IContextProvider& scenes) const;
};

} // namespace Corvane
