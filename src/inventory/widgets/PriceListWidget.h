#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "inventory/IInventoryController.h"
#include "shop/IShopService.h"
#include "ui/tooltips/ExplainedWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class ShopCommonSetting;

/// One kind of a price: how much it takes, and how much of it the player has. Red while that isn't enough,
/// and a button then leads to where more is sold.
class PriceWidget final : public ExplainedWidget, public IInitializeWithContext {
    DESCRIBED(PriceWidget, ExplainedWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Colour, m_LackingColour);
    FIELD(bool, m_ShowsOwned) = true; // otherwise only how much it takes
    FIELD(ItemSettingsID, m_CountedAtTop); // nor how much the player has of this: the page shows it anyway
    FIELD(eng::Handle<GuiButton>, m_ShopButton); // may be none

public:
    void SetPrice(const InventoryItemCreateData& price);

private:
    void Initialize(IContext& context) override;
    void OpenShop() { Service<IShopService>().OpenShop(ShopVisit::For(m_Item)); }
    TooltipScreenSceneryData Explain() const override { return TooltipScreenSceneryData::Of({m_Item}); }

    const ShopCommonSetting* m_ShopCommonSetting = nullptr;
    ItemSettingsID m_Item;
};

/// All kinds of things that one price takes, in a row. While it is shown it follows what the player has. Its
/// button is the screen's; a tap while that is disabled leads to where more of what lacks comes from.
class PriceListWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PriceListWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<PriceWidget>, m_Template); // what each of them is a copy of
    FIELD(eng::Handle<GuiButton>, m_PayButton);
    FIELD(LocalizedTermId, m_What); // it pays for: "Finish the work for 40 gems?"
    FIELD(bool, m_ShowsOutcome)
        = false; // before and after stand beside it: no currency needs a question here

public:
    /// None hide it. `alsoLacking`: what the screen shows by itself, and how much of it is missing.
    void SetPrice(ItemList price, const InventoryItemCreateData& alsoLacking = {});
    /// For the button beside it: `pay` follows once the player is sure, where that is asked. Whoever said yes
    /// to a price that has risen since is asked again.
    void Pay(const eng::Callback<>& pay);
    eng::Notice<> Changed; // what the player has of it: perhaps it can be paid now, or no longer

private:
    void Initialize(IContext& context) override;
    void OnShow(bool isOnTop) override;
    void Refresh();
    void OnItemsChanged();
    void OnRefused();
    eng::Task<> AskAndPay(eng::Callback<> pay);

    ItemList m_Price;
    InventoryItemCreateData m_AlsoLacking;
};

} // namespace Corvane
