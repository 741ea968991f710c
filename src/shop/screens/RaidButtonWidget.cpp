#include "castle/campaign/CastleService.h"
#include "castle/raid/RaidService.h"
#include "framework/IContext.h"
#include "shop/screens/ShopProductWidget.h"

namespace Corvane {

/// Offers the raid of the player's last wholly won stage.
class RaidButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(RaidButtonWidget, ScreenWidget)
    FIELD(eng::Handle<ShopProductWidget>, m_RaidShopProduct);
    FIELD(eng::Handle<TextHandler>, m_StageNameText);
    FIELD(eng::Handle<eng::Object>, m_FullClearStageGroup); // hidden before there is one
    IContext* m_Context = nullptr;
    RaidService* m_Raids = nullptr;
    StageSettingId m_Stage;

    void Initialize(IContext& context) override
    {
        m_Context = &context;
        m_Raids = context.Services().Require<RaidService>();
        m_Raids->Reset.add({this, &RaidButtonWidget::Refresh});
        Messages::Subscribe(
            PurchaseMessages::PURCHASES_UPDATED_PRODUCT, {this, &RaidButtonWidget::OnPurchase});
    }
    void OnShow(bool) override { Refresh(); }

    void Refresh()
    {
        m_Stage = m_Raids->GetRaidStage();
        m_FullClearStageGroup->setActive(!m_Stage.IsEmpty());
        if (m_Stage.IsEmpty())
            return;
        m_RaidShopProduct->SetProduct(m_Raids->GetCurrentRaidShopProduct(m_Stage));
        m_StageNameText->SetText(m_Context->Services().Require<CastleService>()->GetStageName(m_Stage));
    }

    void OnPurchase(const ShopProductSettingsId& product, const ShopProductPriceTier&, PurchaseStatus status)
    {
        if (status == PurchaseStatus::Success && !m_Stage.IsEmpty()
            && product == m_RaidShopProduct->GetProductSettingsId())
            m_Raids->ClaimRaid(m_Stage);
    }
};

} // namespace Corvane
