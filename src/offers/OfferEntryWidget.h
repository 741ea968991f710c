#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "offers/OfferEntry.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Leads to one offer.
class OfferEntryWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(OfferEntryWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_ProductIcon);
    FIELD(bool, m_IsLarge) = false; // it has room for the large one
    FIELD(eng::Handle<TextHandler>, m_ProductName); // may be none
    FIELD(eng::Handle<eng::Object>, m_TimeGroup); // only while there is an end in sight
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(float, m_HoursInSight) = 1e6f;
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(eng::Handle<eng::Object>, m_FreeGroup); // may be none

public:
    void Show(const OfferEntry& entry);
    void ShowFirst(const std::vector<SpecialOfferSettingID>& offers); // that runs; hides without one

private:
    void Initialize(IContext&) override { m_Button->SetListener({this, &OfferEntryWidget::OnClicked}); }
    void OnClicked() { eng::detach(m_Open()); }

    std::function<eng::Task<>()> m_Open;
};

} // namespace Corvane
