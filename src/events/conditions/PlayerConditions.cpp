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

namespace {

/// Asks the game at the moment of the answer.
class AskingCondition : public Condition {
    DESCRIBED(AskingCondition, Condition)
protected:
    template <class T> T& Service() const { return m_Context->Service<T>(); }
    template <class T> T& UserData() const { return m_Context->UserData<T>(); }

private:
    void OnGameContexts(IContext& context) final { m_Context = &context; }
    IContext* m_Context = nullptr;
};

} // namespace

// --- what he has

class ConditionPlayerPower final : public AskingCondition {
    DESCRIBED(ConditionPlayerPower, AskingCondition)
    FIELD(ConditionCompare, C) = ConditionCompare::Smaller;
    FIELD(double, L) = 0.5;

    bool OnIsTrue() const override
    {
        const auto power
            = static_cast<double>(Service<IGameAttributeProviderService>().GetPlayerCharacterPower());
        return Compare(C, power, L, 0.000001);
    }
};

class ConditionOwnsUnitWithRarity final : public AskingCondition {
    DESCRIBED(ConditionOwnsUnitWithRarity, AskingCondition)
    FIELD(RaritySettingId, I);

    bool OnIsTrue() const override
    {
        const auto units = Service<IInventoryController>().GetItems(ItemCategory::Unit, true);
        return std::ranges::any_of(units, [this](const ItemPointer& unit) { return unit->GetRarity() == I; });
    }
};

class ConditionOwnsCastleSkin final : public AskingCondition {
    DESCRIBED(ConditionOwnsCastleSkin, AskingCondition)
    FIELD(CastleSkinSettingsId, m_CastleSkinSettingsId);
    FIELD(bool, m_OwnsCastleSkin) = true;

    bool OnIsTrue() const override
    {
        return Service<CastleSkinService>().IsOwned(m_CastleSkinSettingsId) == m_OwnsCastleSkin;
    }
};

class ConditionOwnsCharacter final : public AskingCondition {
    DESCRIBED(ConditionOwnsCharacter, AskingCondition)
    FIELD(CharacterSettingId, m_CharacterSettingId);
    FIELD(bool, m_OwnsCharacter) = true;

    bool OnIsTrue() const override
    {
        return Service<CharacterService>().IsOwned(m_CharacterSettingId) == m_OwnsCharacter;
    }
};

class ConditionGemEquipped final : public AskingCondition {
    DESCRIBED(ConditionGemEquipped, AskingCondition)
    FIELD(bool, m_AnyEquipped) = false;

    bool OnIsTrue() const override
    {
        const auto& gear = Service<CharacterInventoryService>();
        const size_t spare = gear.GetSpareGems().size();
        const auto all = Service<IInventoryController>().GetItems(ItemCategory::Gem, true);
        return (all.size() > spare) == m_AnyEquipped;
    }
};

class ConditionHasUnequippedGem final : public AskingCondition {
    DESCRIBED(ConditionHasUnequippedGem, AskingCondition)
    bool OnIsTrue() const override { return !Service<CharacterInventoryService>().GetSpareGems().empty(); }
};

class ConditionAnyVIPActive final : public AskingCondition {
    DESCRIBED(ConditionAnyVIPActive, AskingCondition)
    FIELD(bool, m_IsActive) = true; // false: none may be

    bool OnIsTrue() const override
    {
        const auto& vip = Service<IVipSystemService>();
        return (vip.IsGoldActive() || vip.IsSilverActive()) == m_IsActive;
    }
};

class ConditionIsGoldVipActive final : public AskingCondition {
    DESCRIBED(ConditionIsGoldVipActive, AskingCondition)
    FIELD(bool, m_IsActive) = true;

    bool OnIsTrue() const override { return Service<IVipSystemService>().IsGoldActive() == m_IsActive; }
};

// --- what he has done

/// Compares a number that the game counts with one that the settings give.
class CountCondition : public AskingCondition {
    DESCRIBED(CountCondition, AskingCondition)
protected:
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Equal;

    bool Matches(int count, int wanted) const { return Compare(m_Compare, count, wanted); }
};

class ConditionSessionCount final : public CountCondition {
    DESCRIBED(ConditionSessionCount, CountCondition)
    FIELD(int, m_Count) = 0;
    bool OnIsTrue() const override { return Matches(UserData<CommonData>().GetSessionCount(), m_Count); }
};

class ConditionMatchCount final : public CountCondition {
    DESCRIBED(ConditionMatchCount, CountCondition)
    FIELD(int, m_MatchCount) = 0;
    bool OnIsTrue() const override { return Matches(UserData<CommonData>().GetMatchCount(), m_MatchCount); }
};

class ConditionMatchCountInSession final : public CountCondition {
    DESCRIBED(ConditionMatchCountInSession, CountCondition)
    FIELD(int, m_MatchCount) = 0;
    bool OnIsTrue() const override
    {
        return Matches(UserData<CommonData>().GetMatchCountInSession(), m_MatchCount);
    }
};

class ConditionMatchState final : public AskingCondition {
    DESCRIBED(ConditionMatchState, AskingCondition)
    FIELD(bool, m_MatchWin) = true; // the last battle was won
    bool OnIsTrue() const override { return UserData<CommonData>().GetMatchWin() == m_MatchWin; }
};

class ConditionTimeInGameplay final : public AskingCondition {
    DESCRIBED(ConditionTimeInGameplay, AskingCondition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) = eng::TimeSpan::ofSeconds(300);

    bool OnIsTrue() const override
    {
        return Compare(m_Compare, UserData<CommonData>().GetGameplayTime(), m_Time.totalSeconds(), 0.000001);
    }
};

class ConditionCharacterSet final : public AskingCondition {
    DESCRIBED(ConditionCharacterSet, AskingCondition)
    FIELD(bool, m_Valid) = true; // the set-up screen of the character was seen
    bool OnIsTrue() const override { return UserData<CommonData>().GetCharacterStatus() == m_Valid; }
};

class ConditionIsCannonControlEnabled final : public AskingCondition {
    DESCRIBED(ConditionIsCannonControlEnabled, AskingCondition)
    bool OnIsTrue() const override { return UserData<CommonData>().IsCannonEnabled(); }
};

} // namespace Corvane
