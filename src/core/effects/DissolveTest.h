#pragma once

#include "engine/render/Visual.h"

namespace Corvane {

/// Lets its object burst and come together again, without end: to look at the effect.
class DissolveTest final : public eng::Component {
    DESCRIBED(DissolveTest, eng::Component)
    std::shared_ptr<eng::Material> m_Material;

    void start() override;
    void update() override;
};

} // namespace Corvane
