#include "cards/GemForge.h"
#include "cards/gems/GemInfoWidget.h"
#include "cards/gems/GemRefineScreenData.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Turns a gem into one of another kind, as often as the player pays for it.
class GemRefineScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(GemRefineScreen, SimpleScreen)
    FIELD(eng::Handle<GemInfoWidget>, m_GemInfo);
    FIELD(eng::Handle<PriceListWidget>, m_CostWidget);
    FIELD(eng::Handle<GuiButton>, m_RefineButton);

    std::shared_ptr<GemRefineScreenData> m_Data;

    void Initialize(IContext&) override
    {
        m_RefineButton->SetListener({this, &GemRefineScreen::OnRefine});
        m_CostWidget->Changed.add({this, &GemRefineScreen::Refresh});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        auto* data = dataDelivery.Get<GemRefineScreenData>();
        m_Data = data ? data->shared_from_this() : nullptr;
        Refresh();
        return eng::finished();
    }

    void Refresh()
    {
        const auto cost = m_Data ? GemForge(Context()).GetRefineCost(m_Data->GemUid) : std::nullopt;
        m_CostWidget->SetPrice(cost ? ItemList{*cost} : ItemList());
        m_RefineButton->setInteractable(cost && Service<IInventoryController>().HasEnoughItems({*cost}));
        if (m_Data)
            m_GemInfo->SetGem(m_Data->GemUid);
    }

    void OnRefine() { m_CostWidget->Pay({this, &GemRefineScreen::Refine}); }
    void Refine()
    {
        if (const auto refined = GemForge(Context()).RefineGem(m_Data->GemUid)) {
            m_Data->GemUid = refined->GetFirstRewardUid();
            eng::detach(ShowRefined());
        }
    }

    eng::Task<> ShowRefined()
    {
        const eng::Handle<GemRefineScreen> self(this);
        const eng::Subscription blocker = Service<IInputBlockingService>().Block();
        eng::Object& gem = m_GemInfo->object();
        co_await eng::tween::scale(gem, 0, 0.2).ease(eng::Ease::InBack).on(eng::Clock::Real).ended();
        if (!self)
            co_return;
        Refresh();
        co_await eng::tween::scale(gem, 1, 0.3).ease(eng::Ease::OutBack).on(eng::Clock::Real).ended();
    }
};

} // namespace Corvane
