#include "engine/objects/Component.h"
#include "engine/objects/Object.h"

namespace Corvane {

/// While its object is seen, others aren't: two would be one too many.
class OnEnableDisableOthers final : public eng::Component {
    DESCRIBED(OnEnableDisableOthers, eng::Component)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_ObjectsToDisable);
    FIELD(bool, m_RestoreStateOnDisable) = true; // they come back afterwards

    void enabled() override { SetOthers(false); }
    void disabled() override
    {
        if (m_RestoreStateOnDisable)
            SetOthers(true);
    }
    void SetOthers(bool active) const
    {
        for (const eng::Handle<eng::Object>& other : m_ObjectsToDisable)
            if (other)
                other->setActive(active);
    }
};

} // namespace Corvane
