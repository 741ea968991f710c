#include "framework/Condition.h"
#include "tutorial/TutorialService.h"

namespace Corvane {

class ConditionTutorialFinished final : public Condition {
    DESCRIBED(ConditionTutorialFinished, Condition)
    FIELD(TutorialSettingId, m_TutorialId);
    FIELD(bool, m_Valid) = true; // false: it must not be
    const TutorialService* m_TutorialService = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_TutorialService = context.Services().Require<TutorialService>();
    }
    bool OnIsTrue() const override { return m_TutorialService->IsTutorialFinished(m_TutorialId) == m_Valid; }
};

} // namespace Corvane
