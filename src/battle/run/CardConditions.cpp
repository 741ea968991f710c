#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "framework/ConditionCompare.h"

/// What cards may ask of the battle before they are offered.
namespace Corvane {

namespace {

int FreeHeroSlots(IContext& context)
{
    return context.Services().Require<UnitSpawnService>()->GetHeroAvailableSlotCount();
}

} // namespace

/// Whether one more hero finds a place, beside those whom the same offer promises.
class ConditionHeroSlotNotReserved final : public Condition {
    DESCRIBED(ConditionHeroSlotNotReserved, Condition)
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        return FreeHeroSlots(*m_Context)
            > m_Context->Services().Require<BonusAbilityService>()->ReservedHeroSlots;
    }
};

/// Whether all heroes of the present offer find a place.
class ConditionTakeAllPossible final : public Condition {
    DESCRIBED(ConditionTakeAllPossible, Condition)
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        const auto* roll = m_Context->Services().Require<BonusAbilityService>()->GetRoll();
        const auto isHero = [](const BonusAbilitySettingId& card) { return card->UsesHeroSlot(); };
        return !roll || std::ranges::count_if(roll->RolledItems, isHero) <= FreeHeroSlots(*m_Context);
    }
};

/// How much of the wall is left.
class ConditionCastleHealth final : public Condition {
    DESCRIBED(ConditionCastleHealth, Condition)
    FIELD(ConditionCompare, C) = ConditionCompare::Smaller;
    FIELD(float, L) = 0.5f; // 0 to 1
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        constexpr float SameHealth = 0.0001f;
        return Compare(
            C, m_Context->Services().Require<WallDefendedBase>()->GetHealthPercentage(), L, SameHealth);
    }
};

} // namespace Corvane
