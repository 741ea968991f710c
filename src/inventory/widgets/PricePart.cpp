#include "inventory/widgets/PricePart.h"

#include "core/ui/ImageExtensions.h"

namespace Corvane {

void ShowPrice(const std::vector<PricePart>& places, const std::vector<IPurchaseService::PriceLabel>& price)
{
    for (size_t i = 0; i < places.size(); ++i) {
        const auto part = i < price.size() ? price[i] : IPurchaseService::PriceLabel();
        places[i].Text->SetText(part.Text);
        places[i].Text->object().setActive(i < price.size());
        places[i].Icon->object().setActive(!part.Icon.isEmpty());
        eng::detach(LoadSprite(places[i].Icon, part.Icon));
    }
}

} // namespace Corvane
