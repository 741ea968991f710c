#pragma once

#include "engine/objects/Component.h"
#include "engine/ui/Rectangle.h"

namespace Corvane {

/// A strip of the window below the game.
class SimulatedBanner final : public eng::Component {
    DESCRIBED(SimulatedBanner, eng::Component)
    FIELD(eng::Handle<eng::Rectangle>, m_Strip);

public:
    void Show(int pixels)
    {
        m_Strip->setSize({m_Strip->size().x, static_cast<float>(pixels)});
        object().setActive(true);
    }
};

} // namespace Corvane
