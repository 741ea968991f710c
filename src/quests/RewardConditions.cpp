#include "framework/Condition.h"
#include "quests/awards/AwardService.h"
#include "quests/bestiary/IBestiaryService.h"

namespace Corvane {

/// A reward waits among the awards.
class ConditionAwardWaits final : public Condition {
    DESCRIBED(ConditionAwardWaits, Condition)
    bool OnIsTrue() const override
    {
        return GetService<AchievementService>()->CanSomethingBeClaimed()
            || GetService<MedalService>()->CanSomethingBeClaimed();
    }
};

/// The player has never opened the bestiary, or a reward waits there.
class ConditionBestiaryNews final : public Condition {
    DESCRIBED(ConditionBestiaryNews, Condition)
    bool OnIsTrue() const override
    {
        const auto& bestiary = *GetService<IBestiaryService>();
        return !bestiary.WasOpened() || bestiary.CanSomethingBeClaimed(EnemyBestiaryClass::None);
    }
};

} // namespace Corvane
