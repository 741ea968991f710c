#include "framework/Condition.h"
#include "ui/screens/ScreenHolder.h"

namespace Corvane {

/// Whether a screen is open, on top or below others.
class ConditionScreenIsOnStack final : public Condition {
    DESCRIBED(ConditionScreenIsOnStack, Condition)
    FIELD(ScreenSettingID, m_ScreenId);
    FIELD(bool, m_Valid) = true; // false: it must not be open

    bool Holds(const IContext& context) const override
    {
        const auto* screens = InScene<ScreenHolder>(context);
        return (screens && screens->IsOnStack(m_ScreenId)) == m_Valid;
    }
};

class ConditionScreenIsOnTop final : public Condition {
    DESCRIBED(ConditionScreenIsOnTop, Condition)
    FIELD(ScreenSettingID, m_ScreenId);
    FIELD(bool, m_Valid) = true;

    bool Holds(const IContext& context) const override
    {
        const auto* screens = InScene<ScreenHolder>(context);
        return (screens && screens->IsOnTop(m_ScreenId)) == m_Valid;
    }
};

} // namespace Corvane
