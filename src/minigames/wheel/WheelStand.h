#pragma once

#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/ParticleEffect.h"

namespace Corvane {

/// The wheel at the fair, as players see it behind its screen.
class WheelStand final : public eng::Component {
    DESCRIBED(WheelStand, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(eng::Handle<eng::ModelRenderer>, m_Wheel); // with bulbs in two groups
    FIELD(eng::Handle<eng::Object>, m_Disc); // what turns
    FIELD(eng::Handle<eng::Object>, m_Arrow); // flicks past the bulbs
    FIELD(std::vector<eng::Handle<eng::ModelRenderer>>, m_Fields); // clockwise
    FIELD(eng::Handle<eng::ParticleEffect>, m_Confetti);
    FIELD(int, m_Bulbs) = 16;

public:
    void SetField(size_t field, eng::Colour colour) { m_Fields.at(field)->setColour(colour); }
    float Rotation() const { return m_Rotation; }
    void SetRotation(float clockwise); // degrees
    /// The same, and whether a bulb has passed the arrow on the way.
    bool Turn(float clockwise);

    enum class Lights { Rest, Spin, Double, Hit, Win };
    void Shine(Lights lights); // the last three for a moment
    void Celebrate()
    {
        m_Confetti->play();
        Shine(Lights::Win);
    }

    eng::Vec2 CentreOnScreen() const { return eng::Vec2(m_Camera->worldToScreen(m_Disc->position())); }
    float PixelsPerUnit() const;

private:
    void update() override;

    float m_Rotation = 0;
    Lights m_Lights = Lights::Rest;
    float m_LightSeconds = 0; // since they shine so
};

} // namespace Corvane
