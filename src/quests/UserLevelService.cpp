#include "quests/UserLevelService.h"

#include "ads/IEconomyAnalytics.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "quests/IUserLevelData.h"
#include "quests/UserLevelSettings.h"

namespace Corvane {

namespace {

const RegisterService<UserLevelService> Registered("GameUserLevelService");

} // namespace

void UserLevelService::Initialize(IContext& context)
{
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_CommandService = context.Services().Require<ICommandService>();
    m_AnalyticsGameService = context.Services().Require<IEconomyAnalytics>();
}

void UserLevelService::OnStart(IContext& context)
{
    m_Settings = context.Settings().Require<UserLevelSettings>();
    m_UserData = context.UserData().Require<IUserLevelData>();
    if (m_UserData->GetLevel() < m_Settings->m_InitLevel) {
        m_UserData->SetLevel(m_Settings->m_InitLevel);
        m_UserData->SetLevelAsAnnounced(m_Settings->m_InitLevel);
    }
    m_InventoryController->RegisterItemChange(
        m_Settings->m_XpItem, {this, &UserLevelService::OnExperienceChanged});
}

void UserLevelService::OnFinish(IContext&)
{
    m_InventoryController->UnRegisterItemChange(
        m_Settings->m_XpItem, {this, &UserLevelService::OnExperienceChanged});
}

void UserLevelService::OnExperienceChanged(const ItemPointer& item, ItemChangeStatus, int)
{
    SetLevel(m_Settings->CalculateLevel(item ? item->GetCount() : 0));
}

void UserLevelService::SetLevel(int level)
{
    if (level <= m_UserData->GetLevel())
        return;
    m_UserData->SetLevel(level);
    LevelChanged.tell(level);
    if (m_Settings->m_UseLevelEvent)
        m_CommandService->ProcessEvent(m_Settings->m_LevelUpEventId);
    m_AnalyticsGameService->LevelUp(level);
    Messages::Publish(PLAYER_LEVEL_CHANGED, level);
}

int UserLevelService::GetLevel() const
{
    return m_UserData->GetLevel();
}

// --- progress

float UserLevelService::GetLevelProgress() const
{
    const int begin = m_Settings->GetAbsoluteXpForLevel(GetLevel());
    const int end = m_Settings->GetAbsoluteXpForLevel(GetLevel() + 1);
    if (end <= begin)
        return 1;
    const int gathered = m_InventoryController->GetItemsCountByID(m_Settings->m_XpItem) - begin;
    return std::max(0.f, static_cast<float>(gathered) / static_cast<float>(end - begin));
}

int UserLevelService::GetXpLeftToNextLevel() const
{
    return std::max(0,
        m_Settings->GetAbsoluteXpForLevel(GetLevel() + 1)
            - m_InventoryController->GetItemsCountByID(m_Settings->m_XpItem));
}

bool UserLevelService::ReachedMaxLevel() const
{
    return GetLevel() >= m_Settings->GetMaxLevel();
}

// --- announcing

bool UserLevelService::HasLevelToAnnounce() const
{
    return m_UserData->HasLevelToAnnounce();
}

LevelUpInfo UserLevelService::ProcessLevelUp()
{
    LevelUpInfo info;
    info.LevelToAnnounce = m_UserData->GetLastAnnouncedLevel() + 1;
    m_UserData->SetLevelAsAnnounced(info.LevelToAnnounce);
    info.Reward = m_InventoryController->ClaimReward(m_Settings->GetRewardsByLevel(info.LevelToAnnounce));
    return info;
}

} // namespace Corvane
