#include "quests/bestiary/BestiaryCardWidget.h"

#include "battle/hud/StageInfoEnemyWidget.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/CastleSetting.h"
#include "castle/campaign/StageSetting.h"
#include "core/ui/ImageExtensions.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "quests/bestiary/IBestiaryService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void BestiaryCardWidget::Initialize(IContext&)
{
    m_Button->SetListener({this, &BestiaryCardWidget::OpenEnemyTooltip});
}

void BestiaryCardWidget::SetEnemy(const EnemySettingId& enemy)
{
    m_EnemySettingId = enemy;
    const IBestiaryService::Progress progress = Service<IBestiaryService>().GetProgress(enemy);
    const bool isKnown = progress.TotalKills > 0;
    m_Shape->object().setActive(true);
    m_UnknownGroup->setActive(false);
    m_KnownGroup->setActive(isKnown);
    m_LockedGroup->setActive(!isKnown);
    m_Button->setInteractable(isKnown);
    m_Notification->setActive(progress.HasReward);
    m_KillsGroup->setActive(progress.Goal >= 0);
    m_ProgressValue->SetText(
        eng::countForPlayer(progress.TowardsGoal()) + "/" + eng::countForPlayer(progress.Goal));
    m_Progress->SetProgress(0, static_cast<float>(progress.Goal), static_cast<float>(progress.TotalKills));
    m_Home->SetText(isKnown ? "" : GetFirstStage());
    m_EnemyName->SetText(enemy->EnemyName.GetTranslation());
    eng::detach(LoadSprite(isKnown ? m_Image : m_Shape, enemy->MainIcon));
}

void BestiaryCardWidget::ShowUnknown()
{
    m_EnemySettingId = {};
    m_KnownGroup->setActive(false);
    m_LockedGroup->setActive(true);
    m_Button->setInteractable(false);
    m_Notification->setActive(false);
    m_Shape->object().setActive(false);
    m_UnknownGroup->setActive(true);
    m_Home->SetText("");
}

std::string BestiaryCardWidget::GetFirstStage() const
{
    const auto& campaign = Service<CastleService>();
    for (const StageSettingId& stage : campaign.GetMainCastleId()->Stages) {
        const std::vector<EnemySettingId> enemies = stage->GetUniqueEnemies();
        if (std::ranges::find(enemies, m_EnemySettingId) != enemies.end())
            return campaign.GetStageName(stage);
    }
    return "?";
}

void BestiaryCardWidget::OpenEnemyTooltip()
{
    Service<ISceneryService>().Show(m_SceneryToOpen, EnemyInfoData(m_EnemySettingId));
}

} // namespace Corvane
