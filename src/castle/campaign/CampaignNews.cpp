#include "castle/campaign/CampaignNews.h"

#include "castle/campaign/CampaignList.h"
#include "castle/campaign/ICampaignMap.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "framework/RegisterService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

const RegisterService<CampaignNews> Registered;

} // namespace

void CampaignNews::OnStart(IContext&)
{
    Service<CastleService>().Won.add({this, &CampaignNews::OnWon});
    Service<StoryActs>().Opened.add({this, &CampaignNews::OnActOpened});
}

void CampaignNews::OnWon(const StageWin& win)
{
    m_LastWin = win;
    m_HasStage |= win.HasOpenedNext;
    m_WereChestsShown = m_HasLedOn = false;
}

eng::Task<> CampaignNews::ShowStage()
{
    if (!m_Map)
        co_return; // the hub will ask again
    m_HasStage = false;
    co_await m_Map->ScrollToStage();
}

eng::Task<> CampaignNews::ShowChests()
{
    m_WereChestsShown = true;
    if (m_Map)
        co_await m_Map->AnimateReward();
}

eng::Task<> CampaignNews::ShowAct()
{
    m_HasAct = false;
    const auto answer = std::make_shared<StoryActScreenData>();
    answer->StoryActSettingId
        = Service<StoryActs>().GetHighestUnlockedAct(Service<CastleService>().GetSelectedDifficulty());
    SceneryData data;
    data.Add(answer);
    co_await Service<ISceneryService>()
        .Show(Service<StoryActs>().Sceneries().m_ActUnlockedScenery, std::move(data))
        .WaitForHide();
    if (answer->ShowAct && m_Map)
        co_await m_Map->ScrollToAct();
}

bool CampaignNews::IsDoneWith(const StageSettingId& stage) const
{
    const StageSettingId last = Service<StoryActs>().GetLastStage(StageDifficulty::Epic);
    if (!last.IsEmpty() && Service<CastleService>().IsStageCleared(last, StageDifficulty::Epic))
        return false; // nothing is left to lead on to
    return m_LastWin.Stage == stage && !m_HasStage && !m_HasLedOn
        && !Service<StageRewards>().HasUncollectedReward(
            stage, Service<CastleService>().GetSelectedDifficulty());
}

} // namespace Corvane
