#include "engine/render/SolidVisual.h"
#include "engine/tasks/Time.h"

namespace Corvane {

/// A ball of fire that heaves, and swells up once whenever its effect begins. It gives the material of the
/// body beside it what the shader asks.
class VolumetricExplosion final : public eng::Component {
    DESCRIBED(VolumetricExplosion, eng::Component)
    FIELD(float, LoopDuration) = 1; // seconds until it has the same shape again
    FIELD(float, EffectTime) = 1; // seconds that it swells
    FIELD(float, EffectSize) = 1; // how far
    FIELD(float, InitFresnelPOW) = 0; // until it swells; 0: it isn't seen
    FIELD(bool, m_EffectIsEnabled) = true; // it swells by itself

    std::shared_ptr<eng::Material> m_Material;
    eng::SolidVisual* m_Renderer = nullptr;
    float m_EffectTime = 0;
    bool m_Swells = false;

    void created() override
    {
        m_Renderer = get<eng::SolidVisual>();
        m_Material = m_Renderer->own();
    }

    void enabled() override
    {
        m_EffectTime = EffectTime / 8; // it is seen from the first frame on, as what bursts is gone then
        m_Swells = m_EffectIsEnabled;
        SetPower(InitFresnelPOW);
        if (m_Swells)
            Swell(0);
        Heave();
    }

    void update() override
    {
        if (!m_Renderer->wasVisible())
            return;
        if (m_Swells)
            Swell(eng::frameTime());
        Heave();
    }

    void SetPower(float power)
    {
        static const eng::PropertyId FresnelPower("_FPOW");
        m_Material->setNumber(FresnelPower, power);
    }

    /// Three waves of which each has its place on the body take turns.
    void Heave()
    {
        static const eng::PropertyId ChannelFactor("_ChannelFactor");
        const auto loops
            = static_cast<float>(std::fmod(eng::gameTime() / static_cast<double>(LoopDuration), 1.));
        const auto wave = [loops](float place) {
            constexpr float Sum = 0.75f; // of all three
            return (0.5f * std::sin(2 * eng::Pi * (loops + place)) + 0.25f) / Sum;
        };
        m_Material->setVector(ChannelFactor, {wave(0), wave(1 / 3.f), wave(2 / 3.f), 0});
    }

    void Swell(float time)
    {
        const float share = (m_EffectTime - EffectTime / 2) / EffectTime;
        SetPower(EffectSize * (4 * share * share - 1)); // from nothing and back to it
        m_EffectTime += time;
        if (m_EffectTime < EffectTime)
            return;
        m_Swells = false;
        m_EffectTime = 0;
        SetPower(0);
    }
};

} // namespace Corvane
