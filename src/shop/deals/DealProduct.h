#pragma once

#include "framework/Condition.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// One of several products that a deal may be.
struct DealProduct {
    DESCRIBED(DealProduct)
    FIELD(ShopProductSettingsId, ShopProduct);
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // none: it always takes part
    FIELD(float, Weight) = 1; // its chance among the others
};

} // namespace Corvane
