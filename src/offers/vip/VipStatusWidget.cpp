#include "offers/vip/VipStatusService.h"
#include "shop/IPurchaseService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Tells who gets letters from the treasury how long they still come. Others don't see it.
class VipStatusWidget final : public ScreenWidget {
    DESCRIBED(VipStatusWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Group);
    FIELD(eng::Handle<TimerWidget>, m_Timer);

    void OnShow(bool) override
    {
        Follow(Service<IPurchaseService>().ProductsChanged, {this, &VipStatusWidget::Refresh});
    }
    void Refresh()
    {
        const auto& letters = Service<VipStatusService>();
        m_Group->setActive(letters.IsPlayerVip());
        m_Timer->SetEndTime(letters.GetEnd());
    }
};

} // namespace Corvane
