#include "inventory/widgets/PricePart.h"

#include "core/ui/ImageExtensions.h"

namespace Corvane {

void ShowPrice(const std::vector<PricePart>& places, const std::vector<IPurchaseService::PriceLabel>& price)
{
    for (size_t i = 0; i < places.size(); ++i) {
        const auto [icon, text] = i < price.size() ? price[i] : IPurchaseService::PriceLabel();
        places[i].Text->SetText(text);
        places[i].Text->object().setActive(i < price.size());
        places[i].Icon->object().setActive(!icon.isEmpty());
        eng::detach(LoadSprite(places[i].Icon, icon));
    }
}

} // namespace Corvane
