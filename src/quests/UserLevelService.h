#pragma once

#include "core/Lifecycle.h"
#include "core/Messages.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "quests/IUserLevelService.h"
#include "quests/LevelUpInfo.h"

namespace Corvane {

inline const MessageChannel<int> PLAYER_LEVEL_CHANGED("PLAYER_LEVEL_CHANGED", 48);

/// Raises the player's level as the experience item grows. Levels are announced, and their rewards given, one
/// by one, whenever that suits the game.
class UserLevelService final : public IUserLevelService, public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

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
};

} // namespace Corvane
