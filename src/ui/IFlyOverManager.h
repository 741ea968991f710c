#pragma once

#include "core/Locatable.h"
#include "engine/base/Maths.h"

#include <string>

namespace Corvane {

/// Lets numbers and texts fly up from a place in the world.
class IFlyOverManager : public virtual Locatable {
public:
    virtual void ShowDamage(int64_t value, eng::Vec3 worldPosition, bool isCritical) = 0; // shortened: 1.2k
    virtual void ShowText(const std::string& text, eng::Vec3 worldPosition) = 0;
};

} // namespace Corvane
