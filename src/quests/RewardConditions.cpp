#include "framework/Condition.h"
#include "quests/awards/AwardService.h"
#include "quests/bestiary/IBestiaryService.h"

namespace Corvane {

/// A reward waits among the awards.
class ConditionAwardWaits final : public Condition {
    DESCRIBED(ConditionAwardWaits, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<AchievementService>().CanSomethingBeClaimed()
            || context.Service<MedalService>().CanSomethingBeClaimed();
    }
};

/// The player has been in the bestiary.
class ConditionBestiaryOpened final : public Condition {
    DESCRIBED(ConditionBestiaryOpened, Condition)
    FIELD(bool, m_Valid) = true; // false: the player has never been there

    bool Holds(const IContext& context) const override
    {
        return context.Service<IBestiaryService>().WasOpened() == m_Valid;
    }
};

/// The player has never opened the bestiary, or a reward waits there.
class ConditionBestiaryNews final : public Condition {
    DESCRIBED(ConditionBestiaryNews, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto& bestiary = context.Service<IBestiaryService>();
        return !bestiary.WasOpened() || bestiary.CanSomethingBeClaimed(EnemyBestiaryClass::None);
    }
};

} // namespace Corvane
