#pragma once

#include "shop/ShopProductSettings.h"

namespace Corvane {

PriceReport ReportSkinPrice(const ShopProductPriceTier* tier); // as purchases of looks tell it; may be none

} // namespace Corvane
