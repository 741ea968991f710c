#pragma once

#include "engine/motion/Tween.h"
#include "engine/render/ParticleEffect.h"
#include "minigames/orbs/LanternSky.h"

namespace Corvane {

/// A dragon that comes for the lanterns of its sky.
class DragonFlight final : public eng::Component {
    DESCRIBED(DragonFlight, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_Dragon);
    FIELD(eng::Handle<eng::ParticleEffect>, m_Fire); // from its mouth
    FIELD(float, m_From) = -16; // far enough aside not to be seen
    FIELD(float, m_To) = 16;
    FIELD(float, m_Height) = -1.5f; // of the middle of its way
    FIELD(float, m_Reach) = 5; // of the fire, ahead of its middle
    FIELD(float, m_Burn) = 1.6f; // how far it flies on until a lantern is gone

public:
    /// It flies past, and each lantern that its fire reaches goes out.
    eng::Tween Fly(double seconds);

private:
    void FlyTo(float way); // 0 to 1
};

} // namespace Corvane
