/*
 * Shows the icon of one enemy and, on a tap, opens the configured scenery with that enemy's id as
 * its data. SetEnemy has to come before the tap, as OpenTooltip hands on what it stored.
 */
#include "battle/hud/StageInfoEnemyWidget.h"

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void StageInfoEnemyWidget::Initialize(IContext&)
{
    m_Button->SetListener({this, &StageInfoEnemyWidget::OpenTooltip});
}

void StageInfoEnemyWidget::SetEnemy(const EnemySettingId& enemy)
{
    m_EnemySettingId = enemy;
    // Not waited for, so the icon may appear a little after the call.
    eng::detach(LoadSprite(m_Image, enemy->MainIcon));
}

void StageInfoEnemyWidget::OpenTooltip()
{
    Service<ISceneryService>().Show(m_SceneryToOpen, EnemyInfoData(m_EnemySettingId));
}

} // namespace Corvane
