#include "framework/Condition.h"
#include "tutorial/TutorialService.h"

namespace Corvane {

class ConditionTutorialFinished final : public Condition {
    DESCRIBED(ConditionTutorialFinished, Condition)
    FIELD(TutorialSettingId, m_TutorialId);
    FIELD(bool, m_Valid) = true; // false: it must not be

    bool Holds(const IContext& context) const override
    {
        return context.Service<TutorialService>().IsTutorialFinished(m_TutorialId) == m_Valid;
    }
};

} // namespace Corvane
