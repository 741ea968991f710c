#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "ui/LocalizedTermId.h"
#include "ui/UiIds.h"
#include "ui/screens/IStandsFor.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class ISceneryService;
class ISkills;

/// A skill of the wall or the castle with what it brings. A tap opens the page that tells more, and raises
/// it.
class SkillWidget final : public ScreenWidget, public IInitializeWithContext, public IStandsFor {
    DESCRIBED(SkillWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Image>, m_ValueIcon);
    FIELD(eng::Handle<TextHandler>, m_Value);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(ScenerySettingId, m_UpgradeScenery);
    FIELD(eng::Handle<eng::Object>, m_UpgradeGroup); // the player can pay for its next level
    FIELD(eng::Handle<eng::Object>, m_MaxGroup); // it can't rise any more
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TextHandler>, m_UnlockLevelText);
    FIELD(LocalizedTermId, m_UnlockLevelTerm); // {0}: the level of wall or castle that opens it

public:
    void SetSkill(ISkills& skills, const eng::Guid& skill);
    eng::Guid GetThing() const override { return m_Skill; }

private:
    void Initialize(IContext& context) override;
    void OnUpgradeButton();
    void TellWhatItWillDo();

    ISkills* m_Skills = nullptr;
    eng::Guid m_Skill{};
};

} // namespace Corvane
