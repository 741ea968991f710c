#pragma once

#include "core/Locatable.h"
#include "engine/base/Maths.h"

namespace Corvane {

/// The oldest version that the backend still serves: major, minor, patch.
class IMinSupportedGameVersion : public virtual Locatable {
public:
    virtual eng::Int3 GetMinSupportedGameVersion() const = 0; // 0.0.0 while nobody has told
};

} // namespace Corvane
