#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/RollBehaviour.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "cards/ICharacterService.h"
#include "castle/IWallService.h"
#include "framework/ConditionCompare.h"

/// What cards may ask of the battle before they are offered.
namespace Corvane {

namespace {

int FreeHeroSlots(const IContext& context)
{
    return InBattle(context).Service<UnitSpawnService>().GetHeroAvailableSlotCount();
}

} // namespace

/// Whether one more hero finds a place, beside those whom the same offer promises.
class ConditionHeroSlotNotReserved final : public Condition {
    DESCRIBED(ConditionHeroSlotNotReserved, Condition)

    bool Holds(const IContext& context) const override
    {
        return FreeHeroSlots(context) > InBattle(context).Service<BonusAbilityService>().ReservedHeroSlots;
    }
};

/// Whether there is a place for a hero.
class ConditionIsHeroSpawnSlotAvailable final : public Condition {
    DESCRIBED(ConditionIsHeroSpawnSlotAvailable, Condition)
    FIELD(bool, m_HasAvailable) = true;

    bool Holds(const IContext& context) const override
    {
        return (FreeHeroSlots(context) > 0) == m_HasAvailable;
    }
};

/// Whether the place of the main weapon is empty.
class ConditionIsWeaponSpawnSlotAvailable final : public Condition {
    DESCRIBED(ConditionIsWeaponSpawnSlotAvailable, Condition)
    FIELD(bool, m_HasAvailable) = true;

    bool Holds(const IContext& context) const override
    {
        return !InBattle(context).Service<UnitSpawnService>().GetMainWeapon() == m_HasAvailable;
    }
};

/// Whether the unit's next card is an elite one.
class ConditionIsEliteUpgradeLevel final : public Condition {
    DESCRIBED(ConditionIsEliteUpgradeLevel, Condition)
    FIELD(UnitSettingId, m_Unit);
    FIELD(bool, m_IsEliteLevel) = true;
    FIELD(BonusAbilities, m_EliteCards); // while none of them can come, a plain one may take their place

    bool Holds(const IContext& context) const override
    {
        const auto& cards = InBattle(context).Service<BonusAbilityService>();
        const bool isElite = cards.Progression().IsEliteUpgrade(m_Unit.GetGuid());
        return isElite == m_IsEliteLevel || (isElite && !HasElite(cards.GetRollBehaviour()));
    }
    bool HasElite(const RollBehaviour* roll) const
    {
        return roll && std::ranges::any_of(m_EliteCards, [roll](const BonusAbilitySettingId& card) {
            return card->ItemEnabled && card->IsElite && roll->CanOffer(card, {});
        });
    }
};

/// Whether all heroes of the present offer find a place.
class ConditionTakeAllPossible final : public Condition {
    DESCRIBED(ConditionTakeAllPossible, Condition)

    bool Holds(const IContext& context) const override
    {
        const auto* roll = InBattle(context).Service<BonusAbilityService>().GetRoll();
        const auto isHero = [](const BonusAbilitySettingId& card) { return card->UsesHeroSlot(); };
        return !roll || std::ranges::count_if(roll->RolledItems, isHero) <= FreeHeroSlots(context);
    }
};

/// Whether the wall fights by itself.
class ConditionHasWallWeapon final : public Condition {
    DESCRIBED(ConditionHasWallWeapon, Condition)
    FIELD(int, m_WallLevel) = 1; // below it the weapon is too weak for cards

    bool Holds(const IContext& context) const override
    {
        return context.Service<IWallService>().GetWallLevel() >= m_WallLevel
            && InBattle(context).Service<WallDefendedBase>().GetWeapon() != nullptr;
    }
};

/// Whether so many enemies have still to come: some cards change only those.
class ConditionEnemiesToCome final : public Condition {
    DESCRIBED(ConditionEnemiesToCome, Condition)
    FIELD(int, m_Least) = 1;

    bool Holds(const IContext& context) const override
    {
        return InBattle(context).Service<EnemySpawnService>().GetEnemiesToCome() >= m_Least;
    }
};

/// Whether one of these kinds comes with the waves that follow.
class ConditionEnemyKindToCome final : public Condition {
    DESCRIBED(ConditionEnemyKindToCome, Condition)
    FIELD(std::vector<EnemySettingId>, m_Kinds);

    bool Holds(const IContext& context) const override
    {
        const auto& waves = InBattle(context).Service<EnemySpawnService>();
        return std::ranges::any_of(m_Kinds, [&](const EnemySettingId& kind) { return waves.IsToCome(kind); });
    }
};

/// Who commands the wall.
class ConditionCommander final : public Condition {
    DESCRIBED(ConditionCommander, Condition)
    FIELD(CharacterSettingId, m_Character);

    bool Holds(const IContext& context) const override
    {
        return context.Service<ICharacterService>().GetEquippedCharacter() == m_Character;
    }
};

/// How much of the wall is left.
class ConditionCastleHealth final : public Condition {
    DESCRIBED(ConditionCastleHealth, Condition)
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::Smaller;
    FIELD(float, m_Health, eng::storedAs("L")) = 0.5f; // 0 to 1

    bool Holds(const IContext& context) const override
    {
        constexpr float SameHealth = 0.0001f;
        return Compare(m_Compare, InBattle(context).Service<WallDefendedBase>().GetHealthPercentage(),
            m_Health, SameHealth);
    }
};

} // namespace Corvane
