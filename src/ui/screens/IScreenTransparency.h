#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// Draws the world behind the screens, and may stop while none of it can be seen.
class IScreenTransparency : public virtual Locatable {
public:
    virtual void SetTransparency(bool transparent) = 0;
};

} // namespace Corvane
