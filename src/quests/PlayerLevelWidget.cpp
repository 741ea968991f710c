#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "quests/UserLevelService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// The player's level on the corner of the portrait, and how far the next one is.
class PlayerLevelWidget final : public ScreenWidget {
    DESCRIBED(PlayerLevelWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Level);
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);

    void OnShow(bool) override
    {
        Follow(InventoryMessages::ITEM_CHANGE, {this, &PlayerLevelWidget::Refresh});
    }
    void Refresh()
    {
        m_Level->SetText(std::to_string(Service<UserLevelService>().GetLevel()));
        m_Progress->SetProgress(Service<UserLevelService>().GetLevelProgress());
    }
};

} // namespace Corvane
