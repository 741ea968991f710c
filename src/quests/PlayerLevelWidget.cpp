#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "quests/IUserLevelData.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// The player's level, on the corner of the portrait.
class PlayerLevelWidget final : public ScreenWidget, public IStarteableWithContext {
    DESCRIBED(PlayerLevelWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Level);
    const IUserLevelData* m_UserLevel = nullptr;

    void OnStart(IContext& context) override { m_UserLevel = context.UserData().Require<IUserLevelData>(); }
    void OnShow(bool) override { m_Level->SetText(std::to_string(std::max(m_UserLevel->GetLevel(), 1))); }
};

} // namespace Corvane
