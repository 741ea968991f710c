#include "engine/render/Camera.h"

namespace Corvane {

/// Carries the camera over the battlefield. Slim windows show more of its far end, so that none of its width
/// is missing.
class CameraGameplayDescription final : public eng::Component {
    DESCRIBED(CameraGameplayDescription, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(float, m_HalfWidth) = 0; // units to each side that are always seen

    eng::Vec3 m_Place{0}; // where this stands in the scene, as the next
    float m_UsualSize = 0;
    float m_Aspect = 0; // for which the camera is set: height by width

    void created() override
    {
        m_Place = object().position();
        m_UsualSize = m_Camera->size();
    }
    void update() override
    {
        const float aspect = 1 / std::max(m_Camera->aspect(), 0.001f);
        if (std::exchange(m_Aspect, aspect) == aspect)
            return;
        const float size = std::max(m_UsualSize, m_HalfWidth * aspect);
        m_Camera->setSize(size);
        // The wall stays at the lower edge.
        object().setPosition(m_Place + object().up() * (size - m_UsualSize));
    }
};

} // namespace Corvane
