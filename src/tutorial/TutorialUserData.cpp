/*
 * Keeps the finished tutorials in one list and the steps of those under way in another. Finishing
 * a tutorial moves it to the first and drops its steps, so IsStepFinished() is false for them
 * afterwards. Changes only mark the module as dirty; the caller saves.
 */
#include "tutorial/TutorialUserData.h"

#include "tutorial/TutorialSetting.h"

namespace Corvane {

namespace {

// The pointer leads into the vector, so it holds only until entries are added or removed.
auto* ProgressIn(auto& allProgress, const TutorialSettingId& tutorial) // none before its first step
{
    const auto found = std::ranges::find(allProgress, tutorial, &TutorialStepData::TutorialId);
    return found == allProgress.end() ? nullptr : &*found;
}

} // namespace

bool TutorialUserData::IsTutorialFinished(const TutorialSettingId& tutorial) const
{
    return std::ranges::find(m_FinishedTutorials, tutorial) != m_FinishedTutorials.end();
}

void TutorialUserData::SetTutorialFinished(const TutorialSettingId& tutorial)
{
    if (!IsTutorialFinished(tutorial))
        m_FinishedTutorials.push_back(tutorial);
    std::erase_if(m_TutorialsInProgress,
        [&](const TutorialStepData& progress) { return progress.TutorialId == tutorial; });
    MarkAsDirty();
}

bool TutorialUserData::IsStepFinished(
    const TutorialSettingId& tutorial, const TutorialStepSettingId& step) const
{
    const auto* progress = ProgressIn(m_TutorialsInProgress, tutorial);
    return progress && std::ranges::find(progress->FinishedSteps, step) != progress->FinishedSteps.end();
}

void TutorialUserData::SetStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step)
{
    // A repeated step is neither stored twice nor marks the data as dirty.
    if (IsStepFinished(tutorial, step))
        return;
    auto* progress = ProgressIn(m_TutorialsInProgress, tutorial);
    if (!progress)
        progress = &m_TutorialsInProgress.emplace_back(TutorialStepData{tutorial, {}});
    progress->FinishedSteps.push_back(step);
    MarkAsDirty();
}

} // namespace Corvane
