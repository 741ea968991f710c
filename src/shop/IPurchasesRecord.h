#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// What the saved player has ever bought for money.
class IPurchasesRecord : public virtual Locatable {
public:
    virtual bool IsPayer() const = 0;
};

} // namespace Corvane
