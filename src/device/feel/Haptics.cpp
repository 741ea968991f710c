#include "device/feel/FeelModule.h"
#include "device/feel/IHapticProvider.h"
#include "engine/tasks/PerEngine.h"
#include "engine/tasks/Time.h"

#include <limits>
#include <numeric>

// The ways in which the device trembles.
namespace Corvane {

/// All share one limit: what follows the last one too soon can't be told from it.
class HapticModule : public FeelModule {
    DESCRIBED(HapticModule, FeelModule)
public:
    FIELD(float, Intensity) = 1; // 0..1

    bool CanStart(const FeelRun& run) const override { return run.Haptic > 0 && run.Device; }
    void Begin(const FeelRun& run) const override
    {
        constexpr double Pause = 0.05; // real seconds
        static eng::PerEngine<double> s_QuietUntil;
        if (eng::sinceStart() < *s_QuietUntil)
            return;
        *s_QuietUntil = eng::sinceStart() + Pause;
        Play(*run.Device, std::clamp(Intensity * run.Haptic, 0.f, 1.f));
    }

protected:
    virtual void Play(IHapticProvider& device, float intensity) const = 0;
};

class TransientHapticModule final : public HapticModule {
    DESCRIBED(TransientHapticModule, HapticModule)
    FIELD(int, DurationMs) = 20;

    float Seconds() const override { return static_cast<float>(DurationMs) / 1000; }
    void Play(IHapticProvider& device, float intensity) const override
    {
        device.PlayTransient(intensity, DurationMs);
    }
};

/// As strong as the device makes it.
class PresetHapticModule final : public HapticModule {
    DESCRIBED(PresetHapticModule, HapticModule)
    FIELD(HapticPreset, Preset) = HapticPreset::MediumImpact;

    float Seconds() const override { return 0; }
    void Play(IHapticProvider& device, float) const override { device.PlayPreset(Preset); }
};

class PatternHapticModule final : public HapticModule {
    DESCRIBED(PatternHapticModule, HapticModule)
    FIELD(std::vector<int64_t>, TimingsMs) { 0, 50, 60, 50 }; // rests and vibrations by turns
    FIELD(std::vector<float>, Amplitudes) { 0, 1, 0, 0.5f }; // of each, 0..1
    FIELD(int, RepeatIndex) = -1; // from there on without end; -1: it ends

    float Seconds() const override
    {
        return RepeatIndex >= 0
            ? std::numeric_limits<float>::infinity()
            : static_cast<float>(std::accumulate(TimingsMs.begin(), TimingsMs.end(), int64_t(0))) / 1000;
    }
    void Play(IHapticProvider& device, float intensity) const override
    {
        device.PlayPattern(TimingsMs, Amplitudes, intensity, RepeatIndex);
    }
    void End(const FeelRun& run) const override
    {
        if (RepeatIndex >= 0)
            run.Device->Cancel();
    }
};

} // namespace Corvane
