#include "cards/CharacterInventoryService.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "framework/IContext.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Switches to one of the sets of gems. Those that the player hasn't bought yet are offered first.
class EquipmentSetWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EquipmentSetWidget, ScreenWidget)
    FIELD(EquipmentSetType, m_Set) = EquipmentSetType::SetA;
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_SelectedGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);

    void Initialize(IContext&) override { m_Button->SetListener({this, &EquipmentSetWidget::OnClicked}); }
    void OnShow(bool) override
    {
        Follow(Service<CharacterInventoryService>().EquipmentChanged, {this, &EquipmentSetWidget::Refresh});
    }
    void Refresh()
    {
        const auto& gear = Service<CharacterInventoryService>();
        m_SelectedGroup->setActive(gear.GetEquipmentSet() == m_Set);
        m_LockedGroup->setActive(!gear.IsSetPurchased(m_Set));
    }

    void OnClicked() { eng::detach(Choose()); }
    eng::Task<> Choose()
    {
        const eng::Handle<EquipmentSetWidget> self(this);
        auto& gear = Service<CharacterInventoryService>();
        if (!gear.IsSetPurchased(m_Set))
            co_await Service<ISceneryService>()
                .Show(Settings<EquipmentSettingCollection>().PurchaseSlotScenery)
                .WaitForHide();
        if (!self || !gear.IsSetPurchased(m_Set) || gear.GetEquipmentSet() == m_Set)
            co_return;
        const auto tellChange = Service<IUpgradeAdvisor>().Remember();
        gear.ChangeEquipmentSet(m_Set);
        Service<IFlyOverManager>().HintIfAny(tellChange()); // another weapon and leader may be much weaker
    }
};

/// Offers something once: it closes when the player has bought it.
class PurchaseSlotScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(PurchaseSlotScreen, SimpleScreen)
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton);

    void Initialize(IContext&) override { m_BuyButton->Bought.add({this, &PurchaseSlotScreen::Close}); }
    void Close() { eng::detach(Service<ISceneryService>().CloseTopScenery()); }
};

} // namespace Corvane
