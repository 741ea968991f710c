#include "framework/IContext.h"
#include "inventory/badges/MiniNotificationService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Who sees its screen has found all that was new of these categories: nothing leads there any more. The
/// single things keep their marks.
class MiniNotificationClearWidget final : public ScreenWidget {
    DESCRIBED(MiniNotificationClearWidget, ScreenWidget)
    FIELD(std::vector<int>, m_MiniNotificationIds);

    void OnShow(bool) override
    {
        for (const int category : m_MiniNotificationIds)
            Service<MiniNotificationService>().RemoveMiniNotificationAll(category);
    }
};

} // namespace Corvane
