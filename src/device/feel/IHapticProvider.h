#pragma once

#include "engine/types/Described.h"

#include <cstdint>
#include <vector>

namespace Corvane {

ENUMERATION(HapticPreset, LightImpact, MediumImpact, HeavyImpact, RigidImpact, SoftImpact, Selection, Success,
    Warning, Failure)

/// What lets the player's hands feel the game: the phone itself, or the gamepad. Without either, nothing
/// happens.
class IHapticProvider {
public:
    virtual ~IHapticProvider() = default;
    virtual void PlayTransient(float intensity, int milliseconds) = 0; // 0..1
    virtual void PlayPreset(HapticPreset preset) = 0;
    /// Rests and vibrations by turns; then from `repeatIndex` on again, unless that is -1.
    virtual void PlayPattern(const std::vector<int64_t>& milliseconds, const std::vector<float>& amplitudes,
        float intensity, int repeatIndex)
        = 0;
    virtual void Cancel() = 0;
};

} // namespace Corvane
