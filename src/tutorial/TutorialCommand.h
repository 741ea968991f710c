#pragma once

#include "framework/commands/Command.h"
#include "tutorial/TutorialSetting.h"
#include "ui/sceneries/IInputBlockingService.h"

namespace Corvane {

/// Leads the player through one tutorial until it's finished. Whatever fails in it ends it, and leaves the
/// player free hands.
class TutorialCommand final : public Command {
public:
    /// Its steps are numbered from `firstStep` on, for analytics.
    TutorialCommand(const TutorialSetting& tutorial, const CommandEventId& sceneryEvent, int firstStep);

private:
    bool IsNeeded() const override;
    eng::Task<> OnExecuteAsync() override;
    eng::Task<> GiveWay() const;
    eng::Task<> RunSteps(eng::Subscription& input);
    StepIs StateOf(const TutorialStepSetting& step) const;
    bool IsFinishedBefore(size_t nextStep) const;
    void Report(const std::exception_ptr& failure) const;

    const TutorialSetting& m_Tutorial;
    const int m_FirstStep;
    const TutorialStepSetting* m_Step = nullptr; // the last one that began
};

} // namespace Corvane
