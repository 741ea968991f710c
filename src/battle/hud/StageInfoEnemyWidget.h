#pragma once

#include "battle/BattleIds.h"
#include "core/Lifecycle.h"
#include "engine/ui/Image.h"
#include "ui/UiIds.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// What the scenery of one enemy shows.
struct EnemyInfoData final : Locatable {
    explicit EnemyInfoData(EnemySettingId enemy)
        : Enemy(enemy)
    {
    }
    EnemySettingId Enemy;
};

/// The face of an enemy. A tap tells all about it.
class StageInfoEnemyWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(StageInfoEnemyWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(ScenerySettingId, m_SceneryToOpen); // takes an EnemyInfoData

public:
    void Initialize(IContext& context) override;
    void SetEnemy(const EnemySettingId& enemy);

private:
    void OpenTooltip();

    EnemySettingId m_EnemySettingId;
};

} // namespace Corvane
