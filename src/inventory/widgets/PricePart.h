#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

/// The place for one part of a price: items, or the video that is watched on top.
struct PricePart {
    DESCRIBED(PricePart)
    FIELD(eng::Handle<eng::Image>, Icon);
    FIELD(eng::Handle<TextHandler>, Text);
};

/// Puts each part of a price into its place. Those that it doesn't need hide.
void ShowPrice(const std::vector<PricePart>& places, const std::vector<IPurchaseService::PriceLabel>& price);

} // namespace Corvane
