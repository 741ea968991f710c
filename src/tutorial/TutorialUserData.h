#pragma once

#include "tutorial/TutorialIds.h"
#include "userdata/DataModule.h"

namespace Corvane {

class TutorialStepSetting;
using TutorialStepSettingId = SettingsID<TutorialStepSetting>;

struct TutorialStepData {
    DESCRIBED(TutorialStepData)
    FIELD(TutorialSettingId, TutorialId);
    FIELD(std::vector<TutorialStepSettingId>, FinishedSteps);
};

/// Which tutorials the player has seen, and how far he has come in others.
class TutorialUserData final : public DataModule {
    DESCRIBED(TutorialUserData, DataModule)
    // Also those that only another version of the game has: there they would be shown again.
    FIELD(std::vector<TutorialSettingId>, m_FinishedTutorials);
    FIELD(std::vector<TutorialStepData>, m_TutorialsInProgress);

public:
    SavedSlot Slot() const override { return {"Tutor", 1}; }

    bool IsTutorialFinished(const TutorialSettingId& tutorial) const;
    void SetTutorialFinished(const TutorialSettingId& tutorial);
    bool IsStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step) const;
    void SetStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step);
};

} // namespace Corvane
