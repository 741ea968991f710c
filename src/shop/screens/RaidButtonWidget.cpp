#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/hub/StoryActScrollViewWidget.h"
#include "castle/raid/RaidService.h"
#include "framework/IContext.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Offers the raid of the player's last wholly won stage, on the map of the normal ones. It tells which stage
/// that is and what it brings: another one may be chosen on the map.
class RaidButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(RaidButtonWidget, ScreenWidget)
    FIELD(eng::Handle<StoryActScrollViewWidget>, m_Map);
    FIELD(eng::Handle<ShopProductWidget>, m_RaidShopProduct);
    FIELD(eng::Handle<TextHandler>, m_StageNameText);
    FIELD(eng::Handle<eng::Object>, m_LootContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_LootSlot); // what each kind of loot is shown in
    FIELD(eng::Handle<TimerWidget>, m_RaidResetTimer); // until raids are cheap again
    FIELD(eng::Handle<eng::Object>, m_FullClearStageGroup); // hidden before there is one

    void Initialize(IContext&) override
    {
        m_Map->Changed.add({this, &RaidButtonWidget::OnMapChanged});
        Service<RaidService>().Reset.add({this, &RaidButtonWidget::Refresh});
    }
    void OnShow(bool) override
    {
        Follow(Service<IPurchaseService>().ProductsChanged, {this, &RaidButtonWidget::Refresh});
    }

    void OnMapChanged() // perhaps to the other difficulty
    {
        m_FullClearStageGroup->setActive(Service<RaidService>().IsOffered());
    }

    void Refresh()
    {
        OnMapChanged();
        const StageSettingId stage = Service<RaidService>().GetRaidStage();
        if (stage.IsEmpty())
            return;
        const ShopProductSettingsId product = Service<RaidService>().GetCurrentRaidShopProduct(stage);
        m_RaidShopProduct->SetProduct(product);
        const auto& shop = Service<IPurchaseService>();
        m_RaidResetTimer->object().setActive(
            !shop.GetNumberOfPriceTiers(product).IsSoldOut() // the button itself counts down then
            && shop.GetPriceInfo(product) != product->GetPriceTier(0));
        m_RaidResetTimer->SetEndTime(Service<RaidService>().GetRaidResetTime());
        m_StageNameText->SetText(Service<CastleService>().GetStageName(stage));
        const RewardPreview loot = Service<StageRewards>().GetRaidRewards(stage);
        const std::vector<ItemSlotWidget*> slots
            = PopulateChildWidgets(*m_LootContent, *m_LootSlot, loot.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < loot.size(); ++i)
            slots[i]->SetPreview(loot[i]);
    }
};

} // namespace Corvane
