#pragma once

#include "engine/motion/ClipPlayer.h"
#include "engine/render/Camera.h"

namespace Corvane {

/// The tavern from within: what is finished stands on the shelves, and the oven burns while it bakes.
class TavernRoom final : public eng::Component {
    DESCRIBED(TavernRoom, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Places); // on the shelves, from the first to the last
    FIELD(eng::Handle<eng::Object>, m_Fire);

public:
    void Show(int finished, bool isBaking)
    {
        for (size_t i = 0; i < m_Places.size(); ++i)
            m_Places[i]->setActive(static_cast<int>(i) < finished);
        m_Fire->setActive(isBaking);
    }
    eng::Vec2 OnScreen(size_t place) const
    {
        return eng::Vec2(
            m_Camera->worldToScreen(m_Places.at(std::min(place, m_Places.size() - 1))->position()));
    }
};

} // namespace Corvane
