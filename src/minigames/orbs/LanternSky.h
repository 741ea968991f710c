#pragma once

#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/ParticleEffect.h"

namespace Corvane {

/// The lanterns in the evening sky, as players see them behind their screen.
class LanternSky final : public eng::Component {
    DESCRIBED(LanternSky, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(std::vector<eng::Handle<eng::ModelRenderer>>, m_Lanterns); // the golden one first
    FIELD(
        std::vector<eng::Handle<eng::LineRenderer>>, m_Strings); // from the golden one to each of the others
    FIELD(std::vector<eng::Handle<eng::LineRenderer>>, m_Trail); // of the light
    FIELD(eng::Handle<eng::ParticleEffect>, m_Confetti);
    FIELD(eng::Handle<eng::ParticleEffect>, m_Sparks); // from a lantern that is opened
    FIELD(eng::Colour, m_OpenedColour) = eng::rgb(0x6A5880);
    FIELD(eng::Colour, m_ClosedColour) = eng::rgb(0xEFE8F6);

public:
    /// Each board has them in other places. The golden one keeps its own.
    void Hang(int seed);
    void TakeDown(size_t lantern, float share); // 1: it is gone until they hang anew
    bool IsHanging(size_t lantern) const { return Lantern(lantern).isActive(); }

    size_t Count() const { return m_Lanterns.size(); }
    eng::Object& Lantern(size_t lantern) const { return m_Lanterns.at(lantern)->object(); }
    eng::Vec3 PlaceOf(size_t lantern) const { return Lantern(lantern).localPosition(); }
    eng::Vec3 MiddleOf(size_t lantern) const { return Lantern(lantern).toWorld({0, 1.6f, 0}); }
    float SizeOf(size_t lantern) const { return Lantern(lantern).localScale().x / m_Scales[lantern]; }

    enum class Light { Closed, Lit, Opened };
    void SetLight(size_t lantern, Light light);
    void Grow(size_t lantern, double seconds); // and back
    void Spark(size_t lantern);
    void DrawTrail(size_t step, size_t from, size_t to);
    void ClearTrail();
    void Celebrate() { m_Confetti->play(); }

    eng::Vec2 OnScreen(size_t lantern) const; // its middle

private:
    void created() override;
    void Tie(eng::LineRenderer& line, size_t from, size_t to) const;

    std::vector<eng::Vec3> m_Places;
    std::vector<float> m_Scales; // of each lantern
};

} // namespace Corvane
