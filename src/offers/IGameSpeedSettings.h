#pragma once

#include "core/Locatable.h"
#include "engine/base/Maths.h"

namespace Corvane {

/// An effect of VIP passes: other game speeds in battles.
class IGameSpeedSettings : public virtual Locatable {
public:
    virtual eng::Vec2 GetGameSpeeds(bool cleared, bool hasLifeTime) const = 0; // the slowest and the fastest
};

} // namespace Corvane
