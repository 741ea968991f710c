#include "cards/RefineCrystalService.h"
#include "cards/gems/JewelerSetting.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// The jeweller's crystal: to be taken, or the time until then, which players may shorten a few times a day.
class RefineCrystalWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(RefineCrystalWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Crystal);
    FIELD(eng::Handle<ItemSlotWidget>, m_Jewel); // what is in it
    FIELD(eng::Handle<eng::Object>, m_ClaimGroup);
    FIELD(eng::Handle<GuiButton>, m_RefineCrystalClaimButton);
    FIELD(eng::Handle<eng::Object>, m_InProgressGroup);
    FIELD(eng::Handle<TimerWidget>, m_RechargeTimer);
    FIELD(eng::Handle<eng::Object>, m_FinishNowGroup);
    FIELD(eng::Handle<PriceListWidget>, m_FinishNowPrice);
    FIELD(eng::Handle<GuiButton>, m_FinishNowButton);
    FIELD(eng::Handle<TextHandler>, m_RefinesLeftText);
    FIELD(LocalizedTermId, m_RefinesLeftTerm); // {0}: how often it may still be shortened, {1}: of how many
    FIELD(eng::Handle<eng::Object>, m_NoRechargeChargesGroup);
    FIELD(eng::Handle<TimerWidget>, m_FinishNowTimer); // until the next day of it
    FIELD(ScenerySettingId, m_RewardScenery);

    void Initialize(IContext&) override
    {
        m_RefineCrystalClaimButton->SetListener({this, &RefineCrystalWidget::ClaimRefineCrystal});
        m_FinishNowButton->SetListener({this, &RefineCrystalWidget::OnFinishNow});
        m_FinishNowPrice->Changed.add({this, &RefineCrystalWidget::Refresh});
        m_Jewel->SetItem(Settings<JewelerSetting>().m_JewelerReward);
    }
    void OnShow(bool) override
    {
        Follow(Service<RefineCrystalService>().Changed, {this, &RefineCrystalWidget::Refresh});
    }

    void Refresh()
    {
        auto& crystals = Service<RefineCrystalService>();
        const bool isReady = crystals.IsReadyToClaim(), hasCharges = crystals.GetChargesLeft() > 0;
        m_ClaimGroup->setActive(isReady);
        m_InProgressGroup->setActive(!isReady);
        m_FinishNowGroup->setActive(!isReady && hasCharges);
        m_NoRechargeChargesGroup->setActive(!isReady && !hasCharges);
        if (isReady)
            return;
        const InventoryItemCreateData price = crystals.GetFinishNowPrice();
        m_RechargeTimer->SetEndTime(crystals.GetRechargeTime());
        m_FinishNowTimer->SetEndTime(crystals.GetFinishNowTime());
        m_FinishNowPrice->SetPrice({price});
        m_FinishNowButton->setInteractable(Service<IInventoryController>().HasEnoughItems({price}));
        m_RefinesLeftText->SetText(m_RefinesLeftTerm.GetTranslationFormatted(
            crystals.GetChargesLeft(), Settings<JewelerSetting>().m_FinishNowCharges));
    }

    void ClaimRefineCrystal()
    {
        if (const auto reward = Service<RefineCrystalService>().ClaimRefineCrystal())
            Service<ISceneryService>().Show(m_RewardScenery, {*reward});
    }

    void OnFinishNow() { m_FinishNowPrice->Pay({this, &RefineCrystalWidget::FinishNow}); }
    void FinishNow()
    {
        if (Service<RefineCrystalService>().FinishGemRecharge())
            eng::tween::punchScale(*m_Crystal, eng::Vec3(0.2f), 0.4);
    }
};

} // namespace Corvane
