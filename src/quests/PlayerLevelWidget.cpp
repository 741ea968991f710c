#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "quests/IUserLevelService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// The player's level, on the corner of the portrait.
class PlayerLevelWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PlayerLevelWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Level);
    const IUserLevelService* m_UserLevelService = nullptr;

    void Initialize(IContext& context) override
    {
        auto& service = *context.Services().Require<IUserLevelService>();
        service.LevelChanged.add({this, &PlayerLevelWidget::ShowLevel});
        m_UserLevelService = &service;
    }
    void OnShow(bool) override { ShowLevel(m_UserLevelService->GetLevel()); }
    void ShowLevel(int level) { m_Level->SetText(std::to_string(level)); }
};

} // namespace Corvane
