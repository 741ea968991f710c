#include "quests/UserLevelService.h"

#include "ads/IEconomyAnalytics.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "quests/IUserLevelData.h"
#include "quests/UserLevelSettings.h"

namespace Corvane {

namespace {

const RegisterService<UserLevelService> Registered;

} // namespace

void UserLevelService::OnStart(IContext&)
{
    auto& userData = UserData<IUserLevelData>();
    const auto& settings = Settings<UserLevelSettings>();
    if (userData.GetLevel() < settings.m_InitLevel) {
        userData.SetLevel(settings.m_InitLevel);
        userData.SetLevelAsAnnounced(settings.m_InitLevel);
    }
    Service<IInventoryController>().RegisterItemChange(
        settings.m_XpItem, {this, &UserLevelService::OnExperienceChanged});
}

void UserLevelService::OnExperienceChanged(const ItemPointer& item, ItemChangeStatus, int)
{
    SetLevel(Settings<UserLevelSettings>().CalculateLevel(item ? item->GetCount() : 0));
}

void UserLevelService::SetLevel(int level)
{
    if (level <= UserData<IUserLevelData>().GetLevel())
        return;
    UserData<IUserLevelData>().SetLevel(level);
    if (Settings<UserLevelSettings>().m_UseLevelEvent)
        Service<ICommandService>().ProcessEvent(Settings<UserLevelSettings>().m_LevelUpEventId);
    Service<IEconomyAnalytics>().LevelUp(level);
    Messages::Publish(PLAYER_LEVEL_CHANGED, level);
}

int UserLevelService::GetLevel() const
{
    return UserData<IUserLevelData>().GetLevel();
}

// --- progress

float UserLevelService::GetLevelProgress() const
{
    const auto& settings = Settings<UserLevelSettings>();
    const int begin = settings.GetAbsoluteXpForLevel(GetLevel());
    const int end = settings.GetAbsoluteXpForLevel(GetLevel() + 1);
    if (end <= begin)
        return 1;
    const int gathered = Service<IInventoryController>().GetItemsCountByID(settings.m_XpItem) - begin;
    return std::max(0.f, static_cast<float>(gathered) / static_cast<float>(end - begin));
}

int UserLevelService::GetXpLeftToNextLevel() const
{
    return std::max(0,
        Settings<UserLevelSettings>().GetAbsoluteXpForLevel(GetLevel() + 1)
            - Service<IInventoryController>().GetItemsCountByID(Settings<UserLevelSettings>().m_XpItem));
}

bool UserLevelService::ReachedMaxLevel() const
{
    return GetLevel() >= Settings<UserLevelSettings>().GetMaxLevel();
}

// --- announcing

bool UserLevelService::HasLevelToAnnounce() const
{
    return UserData<IUserLevelData>().HasLevelToAnnounce();
}

LevelUpInfo UserLevelService::ProcessLevelUp()
{
    LevelUpInfo info;
    info.LevelToAnnounce = UserData<IUserLevelData>().GetLastAnnouncedLevel() + 1;
    UserData<IUserLevelData>().SetLevelAsAnnounced(info.LevelToAnnounce);
    info.Reward = Service<IInventoryController>().ClaimReward(
        Settings<UserLevelSettings>().GetRewardsByLevel(info.LevelToAnnounce));
    return info;
}

} // namespace Corvane
