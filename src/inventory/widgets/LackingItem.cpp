#include "inventory/widgets/LackingItem.h"

#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "inventory/ItemCategory.h"
#include "shop/IShopService.h"
#include "shop/ShopCommonSetting.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/tooltips/Tooltip.h"

namespace Corvane {

void LeadToMore(IContext& context, const InventoryItemCreateData& lacking, eng::Object& price)
{
    TooltipScreenSceneryData told;
    told.Anchor = &eng::Rectangle::require(price);
    if (lacking.Sid->Category() == ItemCategory::Unit) {
        told.Title = lacking.Sid->GetItemName();
        told.Text = LocalizedTermId("ITEM_CARDS_MISSING").GetTranslationFormatted(lacking.Count);
        return ShowTooltip(context, std::move(told));
    }
    const auto& shop = context.Settings<ShopCommonSetting>();
    const bool isSold = !shop.GetSuggestedProduct(lacking.Sid).IsEmpty()
        || !shop.GetSuggestedScenery(lacking.Sid).IsEmpty();
    if (isSold && context.Service<IShopService>().IsShopOpened()) {
        context.Service<IFlyOverManager>().Hint(LocalizedTermId("ITEM_MISSING")
                .GetTranslationFormatted(eng::countForPlayer(lacking.Count), lacking.Sid->GetItemName()));
        return context.Service<IShopService>().OpenShop(ShopVisit::For(lacking.Sid));
    }
    told.Item = lacking;
    ShowTooltip(context, std::move(told));
}

} // namespace Corvane
