#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// Makes room for what others draw along the lower edge, such as an advertisement.
class ICameraBanner : public virtual Locatable {
public:
    virtual void SetBannerBottomSize(int pixels) = 0; // 0: it has gone
};

} // namespace Corvane
