/*
 * Conditions on the player's belongings, passes and record of play. Each one reads a service or
 * CommonData through the context when it is asked, and compares the answer with fields that the
 * settings fill. Nothing is cached, so a condition can change its answer from one call to the
 * next. Yes-or-no conditions compare with a flag, which lets the settings ask for the opposite;
 * those on numbers go through Compare().
 */
#include "cards/CardData.h"
#include "cards/CharacterInventoryService.h"
#include "cards/CharacterService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/wall/CastleSkinService.h"
#include "framework/ConditionCompare.h"
#include "inventory/ItemCategory.h"
#include "offers/IVipSystemService.h"
#include "userdata/CommonData.h"

/// What commands, cards and offers may ask of the player. `tools/settings conditions` lists them all.
namespace Corvane {

// --- what he has

class ConditionPlayerPower final : public Condition {
    // The names in storedAs are those of the stored data, so a field can be renamed here as long
    // as they stay.
    DESCRIBED(ConditionPlayerPower, Condition)
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::Smaller;
    FIELD(double, m_Power, eng::storedAs("L")) = 0.5;

    bool Holds(const IContext& context) const override
    {
        const auto power
            = static_cast<double>(context.Service<IGameAttributeProviderService>().GetPlayerCharacterPower());
        // Power is compared as a double, with a tolerance of a millionth, so that tiny rounding
        // differences don't decide an Equal.
        return Compare(m_Compare, power, m_Power, 0.000001);
    }
};

class ConditionOwnsUnitWithRarity final : public Condition {
    DESCRIBED(ConditionOwnsUnitWithRarity, Condition)
    FIELD(RaritySettingId, m_Rarity, eng::storedAs("I"));

    bool Holds(const IContext& context) const override
    {
        const auto units = context.Service<IInventoryController>().GetItems(ItemCategory::Unit, true);
        // The rarity must match exactly; a unit of a higher one doesn't count. Without units the
        // condition doesn't hold.
        return std::ranges::any_of(
            units, [this](const ItemPointer& unit) { return unit->GetRarity() == m_Rarity; });
    }
};

class ConditionOwnsCastleSkin final : public Condition {
    DESCRIBED(ConditionOwnsCastleSkin, Condition)
    FIELD(CastleSkinSettingsId, m_CastleSkinSettingsId);
    FIELD(bool, m_OwnsCastleSkin) = true;

    bool Holds(const IContext& context) const override
    {
        // With m_OwnsCastleSkin false it holds for those who lack the skin, which suits an offer
        // that sells it.
        return context.Service<CastleSkinService>().IsOwned(m_CastleSkinSettingsId) == m_OwnsCastleSkin;
    }
};

class ConditionOwnsCharacter final : public Condition {
    DESCRIBED(ConditionOwnsCharacter, Condition)
    FIELD(CharacterSettingId, m_CharacterSettingId);
    FIELD(bool, m_OwnsCharacter) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<CharacterService>().IsOwned(m_CharacterSettingId) == m_OwnsCharacter;
    }
};

// Finds out about worn gems without looking at the gear: those that are owned but not spare must
// be in use.
class ConditionGemEquipped final : public Condition {
    DESCRIBED(ConditionGemEquipped, Condition)
    FIELD(bool, m_AnyEquipped) = false;

    bool Holds(const IContext& context) const override
    {
        const auto& gear = context.Service<CharacterInventoryService>();
        const size_t spare = gear.GetSpareGems().size();
        const auto all = context.Service<IInventoryController>().GetItems(ItemCategory::Gem, true);
        // With 5 gems and 3 spare ones, 5 > 3 says that some are worn, so it holds only if
        // m_AnyEquipped is set. Without gems 0 > 0 is false, and the default, which asks for none,
        // holds.
        return (all.size() > spare) == m_AnyEquipped;
    }
};

class ConditionHasUnequippedGem final : public Condition {
    DESCRIBED(ConditionHasUnequippedGem, Condition)
    bool Holds(const IContext& context) const override
    {
        // Not the opposite of ConditionGemEquipped: with one gem worn and one spare, both can
        // hold.
        return !context.Service<CharacterInventoryService>().GetSpareGems().empty();
    }
};

class ConditionAnyVIPActive final : public Condition {
    DESCRIBED(ConditionAnyVIPActive, Condition)
    FIELD(bool, m_IsActive) = true; // false: none may be

    bool Holds(const IContext& context) const override
    {
        // Any pass will do here; ConditionIsGoldVipActive asks for the gold one alone.
        return context.Service<IVipSystemService>().HasAnyPass() == m_IsActive;
    }
};

class ConditionIsGoldVipActive final : public Condition {
    DESCRIBED(ConditionIsGoldVipActive, Condition)
    FIELD(bool, m_IsActive) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<IVipSystemService>().IsGoldActive() == m_IsActive;
    }
};

// --- what he has done

/// Compares a number that the game counts with one that the settings give.
class CountCondition : public Condition {
    DESCRIBED(CountCondition, Condition)
protected:
    // Together with the default count of 0 in the derived conditions, Equal means that one left
    // unset holds only while nothing has been counted.
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Equal;

    // Whole numbers need no tolerance. The player's count stands on the left, so Bigger and
    // Smaller are meant from his side: 5 counted and 3 wanted is bigger.
    bool Matches(int count, int wanted) const { return Compare(m_Compare, count, wanted); }
};

class ConditionSessionCount final : public CountCondition {
    DESCRIBED(ConditionSessionCount, CountCondition)
    FIELD(int, m_Count) = 0;
    bool Holds(const IContext& context) const override
    {
        return Matches(context.UserData<CommonData>().GetSessionCount(), m_Count);
    }
};

class ConditionMatchCount final : public CountCondition {
    DESCRIBED(ConditionMatchCount, CountCondition)
    FIELD(int, m_MatchCount) = 0;
    bool Holds(const IContext& context) const override
    {
        return Matches(context.UserData<CommonData>().GetMatchCount(), m_MatchCount);
    }
};

class ConditionMatchCountInSession final : public CountCondition {
    DESCRIBED(ConditionMatchCountInSession, CountCondition)
    FIELD(int, m_MatchCount) = 0;
    bool Holds(const IContext& context) const override
    {
        // Counts the battles of this session only, where ConditionMatchCount takes the overall
        // number.
        return Matches(context.UserData<CommonData>().GetMatchCountInSession(), m_MatchCount);
    }
};

class ConditionMatchState final : public Condition {
    DESCRIBED(ConditionMatchState, Condition)
    FIELD(bool, m_MatchWin) = true; // the last battle was won
    bool Holds(const IContext& context) const override
    {
        // False asks for a last result that is not a win.
        return context.UserData<CommonData>().GetMatchWin() == m_MatchWin;
    }
};

class ConditionTimeInGameplay final : public Condition {
    DESCRIBED(ConditionTimeInGameplay, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) = eng::TimeSpan::ofSeconds(300);

    bool Holds(const IContext& context) const override
    {
        // Both sides are in seconds. With the defaults 299 is too little and 300 is enough; the
        // tolerance lets a time that is short by mere rounding pass.
        return Compare(
            m_Compare, context.UserData<CommonData>().GetGameplayTime(), m_Time.totalSeconds(), 0.000001);
    }
};

class ConditionCharacterSet final : public Condition {
    DESCRIBED(ConditionCharacterSet, Condition)
    FIELD(bool, m_Valid) = true; // the set-up screen of the character was seen
    bool Holds(const IContext& context) const override
    {
        return context.UserData<CommonData>().GetCharacterStatus() == m_Valid;
    }
};

class ConditionIsCannonControlEnabled final : public Condition {
    DESCRIBED(ConditionIsCannonControlEnabled, Condition)
    bool Holds(const IContext& context) const override
    {
        // Has no flag to turn it round, unlike its neighbours: it holds only while the cannon is
        // enabled.
        return context.UserData<CommonData>().IsCannonEnabled();
    }
};

} // namespace Corvane
