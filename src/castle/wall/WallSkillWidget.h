#pragma once

#include "castle/CastleIds.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "ui/LocalizedTermId.h"
#include "ui/UiIds.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class ISceneryService;
class WallSkinService;

/// A skill of the wall with what it does. A tap opens the page where it is raised.
class WallSkillWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(WallSkillWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_DescriptionText);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(ScenerySettingId, m_UpgradeScenery);
    FIELD(eng::Handle<eng::Object>, m_UpgradeGroup); // the player can pay for its next level
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TextHandler>, m_UnlockLevelText);
    FIELD(LocalizedTermId, m_UnlockLevelTerm); // {0}: the wall's level that opens it

public:
    void SetSkill(const WallSkillSettingId& skill);

private:
    void Initialize(IContext& context) override;
    void OnUpgradeButton();

    WallSkinService* m_WallService = nullptr;
    ISceneryService* m_SceneryService = nullptr;
    WallSkillSettingId m_WallSkillSettingId;
};

} // namespace Corvane
