/*
 * Plays single pulses and timed patterns on the gamepad through the window. Presets become one or
 * the other; a pattern runs on as a detached task until its steps are over or its token is
 * cancelled.
 */
#include "device/feel/GamepadRumble.h"

#include "engine/app/Window.h"
#include "engine/tasks/Wait.h"

namespace Corvane {

namespace {

// Takes its lists by value, because the task outlives the call that started it.
eng::Task<> PlaySteps(std::vector<int64_t> milliseconds, std::vector<float> amplitudes, float intensity,
    int repeatIndex, eng::CancelToken untilCancelled)
{
    for (size_t i = 0; i < milliseconds.size();) {
        const float amplitude = i < amplitudes.size() ? std::clamp(amplitudes[i], 0.f, 1.f) : 1;
        // At least 1 ms, so that a repeated pattern of zeros still waits between its steps.
        const int64_t time = std::max<int64_t>(milliseconds[i], 1);
        eng::Window::rumble(amplitude * intensity, static_cast<int>(time));
        co_await eng::delay(static_cast<double>(time) / 1000, eng::Clock::Real, untilCancelled);
        // With three steps and a repeat index of 1, it plays 0, 1, 2, 1, 2 and so on; a negative
        // index plays once.
        if (++i == milliseconds.size() && repeatIndex >= 0)
            i = static_cast<size_t>(repeatIndex);
    }
}

} // namespace

void GamepadRumble::PlayTransient(float intensity, int milliseconds)
{
    if (intensity > 0 && milliseconds > 0)
        eng::Window::rumble(std::min(intensity, 1.f), milliseconds);
}

void GamepadRumble::PlayPreset(HapticPreset preset)
{
    switch (preset) {
    case HapticPreset::LightImpact:
        return PlayTransient(0.35f, 15);
    case HapticPreset::MediumImpact:
        return PlayTransient(0.65f, 25);
    case HapticPreset::HeavyImpact:
        return PlayTransient(1, 35);
    case HapticPreset::RigidImpact:
        return PlayTransient(0.8f, 12);
    case HapticPreset::SoftImpact:
        return PlayTransient(0.4f, 35);
    case HapticPreset::Selection:
        return PlayTransient(0.25f, 10);
    case HapticPreset::Success:
        return PlayPattern({0, 40, 60, 60}, {0, 0.5f, 0, 1}, 1, -1);
    case HapticPreset::Warning:
        return PlayPattern({0, 60, 80, 40}, {0, 1, 0, 0.5f}, 1, -1);
    case HapticPreset::Failure:
        return PlayPattern({0, 50, 60, 50, 60, 80}, {0, 0.6f, 0, 0.6f, 0, 1}, 1, -1);
    }
}

void GamepadRumble::PlayPattern(const std::vector<int64_t>& milliseconds,
    const std::vector<float>& amplitudes, float intensity, int repeatIndex)
{
    m_Pattern.cancel();
    // The new pattern needs a fresh source, or it would start out cancelled.
    m_Pattern = {};
    eng::detach(PlaySteps(milliseconds, amplitudes, intensity, repeatIndex, m_Pattern.token()));
}

void GamepadRumble::Cancel()
{
    m_Pattern.cancel();
    // Cancelling only keeps further steps from coming, so the present one is silenced here.
    eng::Window::rumble(0, 1);
}

} // namespace Corvane
