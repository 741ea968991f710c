#pragma once

#include "core/Lifecycle.h"
#include "core/Messages.h"
#include "inventory/IInventoryController.h"
#include "quests/IUserLevelService.h"
#include "quests/LevelUpInfo.h"

namespace Corvane {

class IEconomyAnalytics;
class ICommandService;
class IUserLevelData;
class UserLevelSettings;

inline const MessageChannel<int> PLAYER_LEVEL_CHANGED("PLAYER_LEVEL_CHANGED", 48);

/// Raises the player's level as the experience item grows. Levels are announced, and their rewards given, one
/// by one, whenever that suits the game.
class UserLevelService final : public IUserLevelService,
                               public IInitializeWithContext,
                               public IStarteableWithContext {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;

    int GetLevel() const override;
    /// How far the current level is done, 0 to 1; above that once the table has ended.
    float GetLevelProgress() const;
    int GetXpLeftToNextLevel() const;
    bool ReachedMaxLevel() const;

    bool HasLevelToAnnounce() const;
    LevelUpInfo ProcessLevelUp(); // the next one: its rewards and that it's told are saved together

private:
    void OnExperienceChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff);
    void SetLevel(int level);

    IInventoryController* m_InventoryController = nullptr;
    ICommandService* m_CommandService = nullptr;
    IEconomyAnalytics* m_AnalyticsGameService = nullptr;
    const UserLevelSettings* m_Settings = nullptr;
    IUserLevelData* m_UserData = nullptr;
};

} // namespace Corvane
