#include "cards/CharacterInventoryService.h"
#include "framework/IContext.h"
#include "inventory/widgets/PayButtonWidget.h"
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
    IContext* m_Context = nullptr;
    CharacterInventoryService* m_Gear = nullptr;

    void Initialize(IContext& context) override
    {
        m_Context = &context;
        m_Gear = context.Services().Require<CharacterInventoryService>();
        m_Button->SetListener({this, &EquipmentSetWidget::OnClicked});
    }
    void OnShow(bool) override { Follow(m_Gear->EquipmentChanged, {this, &EquipmentSetWidget::Refresh}); }
    void Refresh()
    {
        m_SelectedGroup->setActive(m_Gear->GetEquipmentSet() == m_Set);
        m_LockedGroup->setActive(!m_Gear->IsSetPurchased(m_Set));
    }

    void OnClicked() { eng::detach(Choose()); }
    eng::Task<> Choose()
    {
        const eng::Handle<EquipmentSetWidget> self(this);
        if (!m_Gear->IsSetPurchased(m_Set))
            co_await m_Context->Services()
                .Require<ISceneryService>()
                ->Show(m_Context->Settings().Require<EquipmentSettingCollection>()->PurchaseSlotScenery)
                .WaitForHide();
        if (self && m_Gear->IsSetPurchased(m_Set) && m_Gear->GetEquipmentSet() != m_Set)
            m_Gear->ChangeEquipmentSet(m_Set);
    }
};

/// Offers something once: it closes when the player has bought it.
class PurchaseSlotScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(PurchaseSlotScreen, SimpleScreen)
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton);
    ISceneryService* m_SceneryService = nullptr;

    void Initialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_BuyButton->Paid.add({this, &PurchaseSlotScreen::Close});
    }
    void Close() { eng::detach(m_SceneryService->CloseTopScenery()); }
};

} // namespace Corvane
