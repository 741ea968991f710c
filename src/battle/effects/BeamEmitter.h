#pragma once

#include "engine/render/ModelRenderer.h"
#include "engine/render/ParticleEffect.h"

#include <optional>

namespace Corvane {

/// Shows a beam from one point to another. When it is played it swells, and then stays or fades again.
class BeamEmitter final : public eng::Component {
    DESCRIBED(BeamEmitter, eng::Component)
    FIELD(eng::Handle<eng::ModelRenderer>, m_Model); // its joint "beam" is stretched, "end" lies at the end
    FIELD(eng::Handle<eng::ModelRenderer>, m_WeakModel); // of a part that has lost its power; may be none
    FIELD(eng::Handle<eng::Object>, beamTargetHitFX); // lies at the end too; may be none
    FIELD(eng::Handle<eng::ParticleEffect>, beamSystem); // all along the beam; may be none
    FIELD(float, beamFormationTime) = 0.06f; // seconds in which it swells, and fades
    FIELD(float, beamLifetime) = 0; // seconds at its full width; 0: it stays

public:
    void SetBeam(float size) { m_DesiredWidth = size; }
    void SetBeam(eng::Vec3 startPosition, eng::Vec3 endPosition);
    void PlayBeam();
    /// Beyond that distance from its start it is thin, and looks weak. None: nowhere.
    void SetWeakFrom(std::optional<float> distance) { m_WeakFrom = distance; }
    void SetEnable(bool enable) { object().setActive(enable); }

private:
    void update() override;
    void Show(float share); // of its width
    static void Stretch(eng::ModelRenderer& model, float from, float to, float width);

    float m_DesiredWidth = 1;
    float m_Length = 0;
    std::optional<float> m_WeakFrom;
    float m_Time = 0; // seconds since it was played
};

} // namespace Corvane
