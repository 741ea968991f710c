#pragma once

#include "battle/BattleIds.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "ui/UiIds.h"
#include "ui/screens/IStandsFor.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// The face of an enemy, and how many of them are still missing for the next reward. A tap tells all about
/// it.
class BestiaryCardWidget final : public ScreenWidget, public IInitializeWithContext, public IStandsFor {
    DESCRIBED(BestiaryCardWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_KnownGroup);
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // for one that the player hasn't defeated yet
    FIELD(eng::Handle<eng::Image>, m_Shape); // all that is seen of him then
    FIELD(eng::Handle<eng::Object>, m_UnknownGroup); // in its place for somebody who isn't here yet
    FIELD(eng::Handle<TextHandler>, m_Home); // where to meet him
    FIELD(eng::Handle<TextHandler>, m_EnemyName);
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_KillsGroup); // until the last reward was taken
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(eng::Handle<TextHandler>, m_ProgressValue);
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(ScenerySettingId, m_SceneryToOpen); // takes an EnemyInfoData

public:
    void SetEnemy(const EnemySettingId& enemy);
    void ShowUnknown();
    eng::Guid GetThing() const override { return m_EnemySettingId.GetGuid(); }

private:
    void Initialize(IContext& context) override;
    void OpenEnemyTooltip();
    std::string GetFirstStage() const; // that he comes in

    EnemySettingId m_EnemySettingId;
};

} // namespace Corvane
