#pragma once

#include "device/feel/IHapticProvider.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

/// Lets the gamepad tremble. Phones get a provider of their own.
class GamepadRumble final : public IHapticProvider {
public:
    ~GamepadRumble() override { Cancel(); }
    void PlayTransient(float intensity, int milliseconds) override;
    void PlayPreset(HapticPreset preset) override;
    void PlayPattern(const std::vector<int64_t>& milliseconds, const std::vector<float>& amplitudes,
        float intensity, int repeatIndex) override;
    void Cancel() override;

private:
    eng::CancelSource m_Pattern;
};

} // namespace Corvane
