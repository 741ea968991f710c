#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "offers/OfferEntry.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Leads to one offer, and may sell what it has.
class OfferEntryWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(OfferEntryWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_ProductIcon);
    FIELD(bool, m_IsLarge) = false; // it has room for the large one
    FIELD(eng::Handle<TextHandler>, m_ProductName); // may be none
    FIELD(eng::Handle<eng::Object>, m_TimeGroup); // only while there is an end in sight
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<TextHandler>, m_TimeText); // the same text; none where no offer ends with the game
    FIELD(float, m_HoursInSight) = 1e6f;
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards); // may be none
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton); // sells them at once; the same
    FIELD(eng::Handle<eng::Object>, m_FreeGroup); // in its place: the offer's page gives something. The same
    FIELD(eng::Handle<ShopProductWidget>, m_Labels); // tells why the price is a good one; the same

public:
    void Show(const OfferEntry& entry);
    /// That runs, and hasn't for longer. Hides without one.
    void ShowFirst(
        const std::vector<SpecialOfferSettingID>& offers, eng::TimeSpan sinceStart = eng::TimeSpan::max());

private:
    void Initialize(IContext&) override { m_Button->SetListener({this, &OfferEntryWidget::OnClicked}); }
    void OnClicked() { eng::detach(m_Open()); }

    std::function<eng::Task<>()> m_Open;
};

} // namespace Corvane
