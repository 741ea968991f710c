#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "quests/UserLevelService.h"
#include "quests/UserLevelSettings.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// The player's level on the corner of the portrait, and how far the next one is.
class PlayerLevelWidget final : public ScreenWidget, public IStarteableWithContext {
    DESCRIBED(PlayerLevelWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Level);
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    const UserLevelService* m_UserLevelService = nullptr;
    IInventoryController* m_InventoryController = nullptr;
    ItemSettingsID m_Experience;

    void OnStart(IContext& context) override
    {
        m_UserLevelService = context.Services().Require<UserLevelService>();
        m_InventoryController = context.Services().Require<IInventoryController>();
        m_Experience = context.Settings().Require<UserLevelSettings>()->m_XpItem;
    }
    void OnShow(bool) override
    {
        m_InventoryController->RegisterItemChange(
            m_Experience, {this, &PlayerLevelWidget::OnExperienceChanged});
    }
    void OnHide(bool, bool) override
    {
        m_InventoryController->UnRegisterItemChange(
            m_Experience, {this, &PlayerLevelWidget::OnExperienceChanged});
    }
    void OnExperienceChanged(const ItemPointer&, ItemChangeStatus, int)
    {
        m_Level->SetText(std::to_string(m_UserLevelService->GetLevel()));
        m_Progress->SetProgress(m_UserLevelService->GetLevelProgress());
    }
};

} // namespace Corvane
