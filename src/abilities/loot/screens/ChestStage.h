#pragma once

#include "engine/objects/Object.h"

namespace Corvane {

/// The corner of the world in which chests open, with cameras of its own over those of the scene.
class ChestStage final : public eng::Component {
    DESCRIBED(ChestStage, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_ChestRoot);
    FIELD(eng::Handle<eng::Object>, m_Confetti);

public:
    eng::Object& ChestRoot() const { return *m_ChestRoot; }
    void Celebrate() const { m_Confetti->setActive(true); }
};

} // namespace Corvane
