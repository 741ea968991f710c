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

/// Whether there is a place for a hero.
class ConditionIsHeroSpawnSlotAvailable final : public Condition {
    DESCRIBED(ConditionIsHeroSpawnSlotAvailable, Condition)
    FIELD(bool, m_HasAvailable) = true;
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override { return (FreeHeroSlots(*m_Context) > 0) == m_HasAvailable; }
};

/// Whether the place of the main weapon is empty.
class ConditionIsWeaponSpawnSlotAvailable final : public Condition {
    DESCRIBED(ConditionIsWeaponSpawnSlotAvailable, Condition)
    FIELD(bool, m_HasAvailable) = true;
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        return !m_Context->Service<UnitSpawnService>().GetMainWeapon() == m_HasAvailable;
    }
};

/// Whether the unit's next card is an elite one.
class ConditionIsEliteUpgradeLevel final : public Condition {
    DESCRIBED(ConditionIsEliteUpgradeLevel, Condition)
    FIELD(UnitSettingId, m_Unit);
    FIELD(bool, m_IsEliteLevel) = true;
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        const CardProgression& progression = m_Context->Service<BonusAbilityService>().Progression();
        return progression.IsEliteUpgrade(m_Unit.GetGuid()) == m_IsEliteLevel;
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

/// Whether the wall fights by itself.
class ConditionHasWallWeapon final : public Condition {
    DESCRIBED(ConditionHasWallWeapon, Condition)
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override { return m_Context->Service<WallDefendedBase>().GetWeapon() != nullptr; }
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
