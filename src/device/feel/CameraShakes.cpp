#include "device/feel/FeelModule.h"
#include "engine/data/Curve.h"
#include "engine/data/Random.h"

#include <numbers>

// The ways in which cameras shake.
namespace Corvane {

/// All fade over their time, and with the distance from what shook the camera.
class CameraShakeModule : public FeelModule {
    DESCRIBED(CameraShakeModule, FeelModule)
public:
    FIELD(float, Duration) = 0.5f; // seconds
    FIELD(eng::Curve, amplitudeOverLife) = eng::Curve::easeInOut(0, 1, 1, 0); // over 0..1 of its time
    FIELD(float, positionAmplitude) = 0.3f; // units
    FIELD(float, rotationAmplitude) = 1; // degrees
    FIELD(float, falloffRadius) = 0; // where nothing is felt any more; 0: it is felt everywhere

    bool CanStart(const FeelRun& run) const override { return run.Shake > 0; }
    float Seconds() const override { return Duration; }
    CameraShake ShakeOf(const FeelRun& run) const override
    {
        float strength = run.Shake * amplitudeOverLife.at(run.Time / Duration);
        if (falloffRadius > 0)
            strength *= std::clamp(1 - glm::length(run.FromSource) / falloffRadius, 0.f, 1.f);
        const CameraShake shake = Evaluate(run);
        return {shake.Offset * (strength * positionAmplitude), shake.Roll * strength * rotationAmplitude};
    }

protected:
    virtual CameraShake Evaluate(const FeelRun& run) const = 0; // -1..1 each
};

/// Moves it as drawn.
class CurveShakeModule final : public CameraShakeModule {
    DESCRIBED(CurveShakeModule, CameraShakeModule)
    FIELD(eng::Curve, xOverLife) = eng::Curve::constant(0); // over 0..1 of its time
    FIELD(eng::Curve, yOverLife) = eng::Curve::constant(0);
    FIELD(eng::Curve, rollOverLife) = eng::Curve::constant(0);

    CameraShake Evaluate(const FeelRun& run) const override
    {
        const float time = run.Time / Duration;
        return {{xOverLife.at(time), yOverLife.at(time)}, rollOverLife.at(time)};
    }
};

ENUMERATION(KickDirection, Fixed, AwayFromSource, TowardSource, Random)

/// Pushes it once; a spring brings it back.
class DirectionalKickShakeModule final : public CameraShakeModule {
    DESCRIBED(DirectionalKickShakeModule, CameraShakeModule)
    FIELD(KickDirection, direction) = KickDirection::AwayFromSource;
    FIELD(eng::Vec2, fixedDirection) { -1, 0 };
    FIELD(float, springFrequency) = 10; // swings a second
    FIELD(float, springDamping) = 8; // a second
    FIELD(float, rollCoupling) = 0.3f; // how much it leans into the push

    eng::Vec2 WayOf(const FeelRun& run) const
    {
        const eng::Vec2 left(-1, 0);
        const auto unit
            = [&](eng::Vec2 way) { return glm::dot(way, way) > 0.0001f ? glm::normalize(way) : left; };
        switch (direction) {
        case KickDirection::AwayFromSource:
            return unit(eng::Vec2(run.FromSource));
        case KickDirection::TowardSource:
            return -unit(eng::Vec2(run.FromSource));
        case KickDirection::Random: {
            const float turn = run.Chance * 2 * eng::Pi;
            return {std::cos(turn), std::sin(turn)};
        }
        default:
            return unit(fixedDirection);
        }
    }
    CameraShake Evaluate(const FeelRun& run) const override
    {
        const float swing
            = std::exp(-springDamping * run.Time) * std::cos(2 * eng::Pi * springFrequency * run.Time);
        const eng::Vec2 kick = WayOf(run) * swing;
        return {kick, -kick.x * rollCoupling};
    }
};

/// Lets it tremble every way.
class NoiseFunctionShakeModule final : public CameraShakeModule {
    DESCRIBED(NoiseFunctionShakeModule, CameraShakeModule)
    FIELD(float, frequency) = 12; // a second
    FIELD(eng::Curve, frequencyOverLife) = eng::Curve::constant(1); // over 0..1 of its time
    FIELD(bool, randomizeSeed) = true; // else it always trembles alike

    /// How far the noise has run: the sum of all frequencies until now.
    float WayOf(float time) const
    {
        constexpr int Steps = 8;
        float sum = 0;
        for (int step = 0; step < Steps; ++step)
            sum += std::max(
                frequencyOverLife.at((static_cast<float>(step) + 0.5f) / Steps * time / Duration), 0.f);
        return frequency * time * sum / Steps;
    }
    CameraShake Evaluate(const FeelRun& run) const override
    {
        const float way = WayOf(run.Time), seed = randomizeSeed ? 100 * run.Chance : 0;
        const auto tremble = [&](float row) { return (eng::noise(way, seed + row) - 0.5f) * 2; };
        return {{tremble(0), tremble(200)}, tremble(400)};
    }
};

/// Moves it along jolts that someone drew, again and again.
class NoiseTextureShakeModule final : public CameraShakeModule {
    DESCRIBED(NoiseTextureShakeModule, CameraShakeModule)
    FIELD(std::vector<eng::Vec3>, profile); // right, up and roll, -1..1 each
    FIELD(float, scrollSpeed) = 2; // how often the whole profile passes in a second
    FIELD(bool, randomizeStartOffset) = true;

    CameraShake Evaluate(const FeelRun& run) const override
    {
        if (profile.empty())
            return {};
        const float start = randomizeStartOffset ? run.Chance : 0;
        const float way = (start + scrollSpeed * run.Time) * static_cast<float>(profile.size());
        const auto last = static_cast<size_t>(way);
        const eng::Vec3 jolt = glm::mix(
            profile[last % profile.size()], profile[(last + 1) % profile.size()], way - std::floor(way));
        return {eng::Vec2(jolt), jolt.z};
    }
};

} // namespace Corvane
