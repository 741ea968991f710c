#include "cards/RefineCrystalService.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// The jeweller's crystal: to be taken, or the time until then, which players may shorten a few times a day.
class RefineCrystalWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(RefineCrystalWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Crystal);
    FIELD(eng::Handle<eng::Object>, m_ClaimGroup);
    FIELD(eng::Handle<GuiButton>, m_RefineCrystalClaimButton);
    FIELD(eng::Handle<eng::Object>, m_InProgressGroup);
    FIELD(eng::Handle<TimerWidget>, m_RechargeTimer);
    FIELD(eng::Handle<eng::Object>, m_FinishNowGroup);
    FIELD(eng::Handle<PriceListWidget>, m_FinishNowPrice);
    FIELD(eng::Handle<GuiButton>, m_FinishNowButton);
    FIELD(eng::Handle<TextHandler>, m_RefinesLeftText);
    FIELD(LocalizedTermId, m_RefinesLeftTerm); // {0}: how often it may still be shortened today
    FIELD(eng::Handle<eng::Object>, m_NoRechargeChargesGroup);
    FIELD(eng::Handle<TimerWidget>, m_FinishNowTimer); // until the next day of it
    FIELD(ScenerySettingId, m_RewardScenery);

    IContext* m_Context = nullptr;
    RefineCrystalService* m_Crystals = nullptr;

    void Initialize(IContext& context) override
    {
        m_Context = &context;
        m_Crystals = context.Services().Require<RefineCrystalService>();
        m_RefineCrystalClaimButton->SetListener({this, &RefineCrystalWidget::ClaimRefineCrystal});
        m_FinishNowButton->SetListener({this, &RefineCrystalWidget::OnFinishNow});
        m_FinishNowPrice->Changed.add({this, &RefineCrystalWidget::Refresh});
    }
    void OnShow(bool) override { Follow(m_Crystals->Changed, {this, &RefineCrystalWidget::Refresh}); }

    void Refresh()
    {
        const bool isReady = m_Crystals->IsReadyToClaim(), hasCharges = m_Crystals->GetChargesLeft() > 0;
        m_ClaimGroup->setActive(isReady);
        m_InProgressGroup->setActive(!isReady);
        m_FinishNowGroup->setActive(!isReady && hasCharges);
        m_NoRechargeChargesGroup->setActive(!isReady && !hasCharges);
        if (isReady)
            return;
        const InventoryItemCreateData price = m_Crystals->GetFinishNowPrice();
        m_RechargeTimer->SetEndTime(m_Crystals->GetRechargeTime());
        m_FinishNowTimer->SetEndTime(m_Crystals->GetFinishNowTime());
        m_FinishNowPrice->SetPrice({price});
        m_FinishNowButton->setInteractable(
            m_Context->Services().Require<IInventoryController>()->HasEnoughItems({price}));
        m_RefinesLeftText->SetText(m_RefinesLeftTerm.GetTranslationFormatted(m_Crystals->GetChargesLeft()));
    }

    void ClaimRefineCrystal()
    {
        if (const auto reward = m_Crystals->ClaimRefineCrystal())
            m_Context->Services().Require<ISceneryService>()->Show(m_RewardScenery, {*reward});
    }

    void OnFinishNow() { m_FinishNowPrice->Pay({this, &RefineCrystalWidget::FinishNow}); }
    void FinishNow()
    {
        if (m_Crystals->FinishGemRecharge())
            eng::tween::punchScale(*m_Crystal, eng::Vec3(0.2f), 0.4);
    }
};

} // namespace Corvane
