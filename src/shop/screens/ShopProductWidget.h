#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "ui/tooltips/ExplainedWidget.h"

namespace Corvane {

/// A tile that shows one product of the shop, with its price. Parts that a template leaves out stay unshown.
/// A tap beside the price tells what the product brings.
class ShopProductWidget final : public ExplainedWidget, public IInitializeWithContext {
    DESCRIBED(ShopProductWidget, ExplainedWidget)
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton); // none where another button asks for the price
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<eng::Block>, m_Frame); // takes the hue of the first reward's rarity
    FIELD(eng::Handle<TextHandler>, m_ProductName);
    FIELD(eng::Handle<TextHandler>, m_DescriptionText);
    FIELD(eng::Handle<eng::Object>, m_DescriptionGroup); // only there with a description
    FIELD(eng::Handle<TextHandler>, m_ItemCountText);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_ShopRewards);
    FIELD(eng::Handle<TextHandler>, m_OriginalPriceText); // crossed out
    FIELD(eng::Handle<eng::Object>, m_BoughtGroup); // in place of the price, once it's owned for good
    FIELD(eng::Handle<TextHandler>, m_LockedText); // in place of the price, for cards of locked units
    FIELD(eng::Handle<eng::Object>, m_SmartChoice);
    FIELD(eng::Handle<TextHandler>, m_SmartChoiceText);
    FIELD(eng::Handle<eng::Object>, m_BestSeller);
    FIELD(eng::Handle<eng::Object>, m_BestValue);
    FIELD(eng::Handle<eng::Object>, m_PriceOffPercentageGO);
    FIELD(eng::Handle<TextHandler>, m_PriceOffPercentageText);
    FIELD(eng::Handle<eng::Object>, m_Notification); // while the present price is announced, and can be paid
    FIELD(eng::Handle<eng::Object>, m_NumberOfTimesGO); // for products that sell a few times, and then rest
    FIELD(eng::Handle<TextHandler>, m_NumberOfTimes);
    FIELD(LocalizedTermId, m_NumberOfTimesFormat); // {0}: purchases left, {1}: of how many
    FIELD(std::vector<eng::Handle<eng::Object>>, m_ShowIfOnTimer); // while it rests

public:
    void SetProduct(const ShopProductSettingsId& product, const ProductUse& use = {});
    void HideBestValue();
    const ShopProductSettingsId& GetProductSettingsId() const { return m_ShopProductSettingsId; }

private:
    void Initialize(IContext& context) override;
    void OnUpdate(float time, bool isTopScreen) override;
    TooltipScreenSceneryData Explain() const override { return m_Told; }
    void UpdateStatus();
    std::string GetLockedText() const; // empty: the player can use it

    IContext* m_Context = nullptr;
    const IPurchaseService* m_PurchaseService = nullptr;
    ShopProductSettingsId m_ShopProductSettingsId;
    TooltipScreenSceneryData m_Told; // of the product as shown
    PriceTierProgress m_TimesToUnlock; // as shown
    int m_Changes = 0; // of products, when that was
};

} // namespace Corvane
