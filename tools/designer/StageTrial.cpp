#include "designer/StageTrial.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/CardTarget.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/IBattleListener.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/GameFinishData.h"
#include "battle/run/GameService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/CardService.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "cards/estimates/CardDeeds.h"
#include "castle/campaign/CastleService.h"
#include "designer/CardPath.h"
#include "designer/GameData.h"
#include "designer/Traveller.h"
#include "engine/data/Random.h"
#include "inventory/items/UnitInventory.h"
#include "settings/SettingsManager.h"

#include <map>

namespace Corvane {

namespace {

/// What everybody did in a battle.
struct Deeds {
    struct Fighter {
        double Damage = 0; // that enemies lost
        int Hits = 0;
        bool IsOfSide = false; // a weapon or a hero
    };
    std::map<eng::Guid, Fighter> Fighters; // by their settings, or those of the wall or the leader
    eng::Guid Wall, Leader;
    double EnemyHealth = 0; // of all who came
    double Mended = 0; // by the card, at once
    int Seconds = 0;

    const Fighter& Of(const eng::Guid& owner) const
    {
        static const Fighter Nobody;
        const auto found = Fighters.find(owner);
        return found == Fighters.end() ? Nobody : found->second;
    }
    double ASecond(double amount) const { return amount / std::max(Seconds, 1); }
};

class Scribe final : public IBattleListener {
public:
    Deeds Seen;

private:
    void AgentDamage(const eng::Guid& owner, const eng::Guid&, int64_t change, int64_t hit) override
    {
        if (hit >= 0)
            return; // enemies heal each other too
        Deeds::Fighter& fighter = Seen.Fighters[owner];
        fighter.Damage -= static_cast<double>(change);
        ++fighter.Hits;
    }
    void EnemySpawned(EnemyBase& enemy) override
    {
        Seen.EnemyHealth += static_cast<double>(enemy.GetMaxHealth());
    }
    void UnitSpawned(UnitBase& unit) override
    {
        const BaseUnitSetting& setting = unit.UnitSetting();
        Seen.Fighters[setting.GetGuid()].IsOfSide = setting.m_CardType != UnitCardType::Trap;
    }
};

/// By whom the card is for, a second.
double DamageFor(const BonusAbilitySetting& card, CardTarget target, const Deeds& deeds)
{
    if (target == CardTarget::Unit)
        return deeds.ASecond(deeds.Of(card.GetUnit().GetGuid()).Damage);
    if (target == CardTarget::Wall)
        return deeds.ASecond(deeds.Of(deeds.Wall).Damage);
    if (target == CardTarget::Leader)
        return deeds.ASecond(deeds.Of(deeds.Leader).Damage);
    double sum = 0;
    for (const auto& [owner, fighter] : deeds.Fighters)
        sum += fighter.IsOfSide ? fighter.Damage : 0;
    return deeds.ASecond(sum);
}

/// In the unit of the promise.
double Measure(const CardPromise& promise, const BonusAbilitySetting& card, CardTarget target,
    const Deeds& without, const Deeds& with)
{
    switch (promise.Kind) {
    case CardPromiseKind::TrapHit: {
        const Deeds::Fighter& trap = with.Of(card.GetUnit().GetGuid());
        return trap.Damage / std::max(trap.Hits, 1);
    }
    case CardPromiseKind::Weaker:
        return without.ASecond(without.EnemyHealth) - with.ASecond(with.EnemyHealth);
    case CardPromiseKind::Health:
        return with.Mended;
    default:
        return DamageFor(card, target, with) - DamageFor(card, target, without);
    }
}

/// The campaign's, but nothing of it is kept: the next battle finds the same player, who hasn't won here.
class Rehearsal final : public IRunHost {
public:
    explicit Rehearsal(IRunHost& campaign)
        : m_Campaign(campaign)
    {
    }

private:
    void Prepare(MatchData& match) override { m_Campaign.Prepare(match); }
    BasicAttributeProviderSetting GetEnemyAttributes(const MatchData& match) const override
    {
        return m_Campaign.GetEnemyAttributes(match);
    }
    RollSession GetCards(const MatchData& match) const override { return m_Campaign.GetCards(match); }
    SceneryData Finish(const MatchData& match) override
    {
        GameFinishData finish;
        finish.StageSettingId = match.StageId;
        return finish;
    }
    std::string GetTitle(const MatchData& match) const override { return m_Campaign.GetTitle(match); }
    std::string GetPlace(const MatchData& match) const override { return m_Campaign.GetPlace(match); }
    RewardPreview GetLoot(const MatchData&, float) const override { return {}; }
    RewardInfo ClaimDoubled(const MatchData&, const RewardInfo&) override { return {}; }

    IRunHost& m_Campaign;
};

class StageTrials {
public:
    StageTrials(int stage, uint32_t seed)
        : m_Player(Hand::Clumsy, seed)
        , m_Host(m_Player.Service<IRunHost>())
        , m_Stage(stage)
        , m_Seed(seed)
    {
        m_Player.Grow(stage - 1);
        auto& cards = m_Player.Service<CardService>();
        m_Weapon = cards.GetEquipped();
        for (const int uid : cards.GetCompleteCardList(UnitCardType::Weapon, CardService::Unlocked::Only))
            const_cast<UnitInventoryItem*>(cards.GetCard(uid))
                ->SetLevel(cards.GetCard(m_Weapon)->GetLevel()); // as if the player had liked it best
    }

    std::vector<StageTrial> TryAll()
    {
        std::vector<StageTrial> trials;
        int index = 0;
        for (const BonusAbilitySettingId& card :
            SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds()) {
            if (card->ItemEnabled && TakeWeaponFor(*card))
                if (std::optional<StageTrial> trial = Try(card)) {
                    trial->Card = index;
                    trials.push_back(*trial);
                }
            ++index;
        }
        return trials;
    }

private:
    using Choices = std::vector<BonusAbilities>;
    struct Battle {
        Deeds Done;
        Choices Taken; // after those that the card needs
        std::string Needs; // battles with the same ones differ only by the card
        CardPromise Promise;
        bool IsOffered = true;
    };
    enum class Takes { Nothing, TheCard };

    CardTarget TargetOf(const BonusAbilitySetting& card) const
    {
        return GetTarget(m_Player.Field().Context(), card);
    }

    bool TakeWeaponFor(const BonusAbilitySetting& card)
    {
        auto& cards = m_Player.Service<CardService>();
        const UnitSettingId unit = card.GetUnit();
        const bool isOfWeapon = !unit.IsEmpty() && unit->m_CardType == UnitCardType::Weapon;
        const UnitInventoryItem* weapon = isOfWeapon ? cards.GetCard(unit) : cards.GetCard(m_Weapon);
        if (!weapon || !weapon->IsUnlocked())
            return false;
        cards.Equip(weapon->ItemUID());
        return true;
    }

    /// None: the stage never offers it.
    std::optional<StageTrial> Try(const BonusAbilitySettingId& card)
    {
        const Battle with = Fight(card, Takes::TheCard);
        if (!with.IsOffered)
            return {};
        Deeds without;
        CardPromise promise = with.Promise;
        if (card->GetSettingType() != BonusAbilitySettingType::SpawnUnit) { // who isn't there does nothing
            if (!m_Without.contains(with.Needs))
                m_Without[with.Needs] = Fight(card, Takes::Nothing, with.Taken);
            const Battle& before = m_Without[with.Needs];
            without = before.Done;
            if (promise.Kind == CardPromiseKind::WallShots)
                promise = before.Promise;
        }
        return StageTrial{0, m_Stage, promise.Kind,
            promise.Kind == CardPromiseKind::TrapHit ? promise.Then : std::abs(promise.Then - promise.Now),
            Measure(promise, *card, TargetOf(*card), without, with.Done)};
    }

    Battle Fight(const BonusAbilitySettingId& card, Takes takes, Choices taken = {})
    {
        auto& services = m_Player.Field().Context().Services();
        Scribe scribe;
        services.Register(scribe);
        const eng::Subscription leaves([&] { services.Unregister(scribe); });
        Battle battle;
        const auto ask = [&] { battle.Promise = m_Player.Service<ICardForecast>().GetPromise(*card); };
        Traveller::Guide guide;
        bool isPreparing = true;
        guide.Begin = [&] {
            scribe.Seen.Wall = GetWallOwner(m_Player.Field().Context());
            scribe.Seen.Leader = m_Player.Service<ICharacterService>().GetEquippedCharacter()->m_AF.GetGuid();
            const eng::Subscription pause = m_Player.Service<GameService>().PauseGame();
            battle.IsOffered = TakeCardsBefore(m_Player.Field(), card) || TakeCardsAtFallenWall(card);
            if (!battle.IsOffered)
                return m_Player.Field().Gameplay().LeaveGameplay();
            ask();
            battle.Needs = NeedsOf(*card);
            if (const auto known = m_Without.find(battle.Needs); known != m_Without.end())
                taken = known->second.Taken;
            if (takes == Takes::TheCard)
                scribe.Seen.Mended = Take(card);
            eng::sharedRandom().seed(m_Seed);
            isPreparing = false;
        };
        guide.OnFrame = [&] { // only what it has done tells what more of the wall's shots would do
            if (battle.Promise.Kind == CardPromiseKind::WallShots && battle.Promise.Then == 0
                && m_Player.Field().Gameplay().GetProgress() > 0.5f)
                ask();
        };
        guide.Choose = [&](const BonusAbilityRollData& roll) {
            if (isPreparing)
                return BonusAbilities();
            const size_t number = battle.Taken.size();
            return battle.Taken.emplace_back(
                number < taken.size() ? taken[number] : PickAny(roll.RolledItems, *card));
        };
        eng::sharedRandom().seed(m_Seed);
        const CastleSettingId castle = m_Player.Service<CastleService>().GetMainCastleId();
        const StageSettingId& stage = castle->Stages[static_cast<size_t>(m_Stage - 1)];
        const int seconds
            = m_Player.Fight({.Castle = castle, .Stage = stage, .Host = &m_Host}, std::move(guide)).Seconds;
        battle.Done = std::move(scribe.Seen);
        battle.Done.Seconds = seconds;
        return battle;
    }

    /// Some cards only come to who has lost much of his wall.
    bool TakeCardsAtFallenWall(const BonusAbilitySettingId& card)
    {
        constexpr double Lost = 0.6;
        auto& wall = m_Player.Service<WallDefendedBase>();
        wall.AttackActionAgent().DirectResourceEffect(
            m_Player.Field().Context().Settings<GameplayCommonSetting>().HealthResourceGroupId,
            -Lost * static_cast<double>(wall.GetMaxHealth()));
        return TakeCardsBefore(m_Player.Field(), card);
    }

    /// Answers how much health the wall gained.
    double Take(const BonusAbilitySettingId& card)
    {
        const auto& wall = m_Player.Service<WallDefendedBase>();
        const int64_t before = wall.GetCurrentHealth();
        m_Player.Field().Game.WaitFor(m_Player.Service<BonusAbilityService>().TakeCard(card));
        return static_cast<double>(wall.GetCurrentHealth() - before);
    }

    std::string NeedsOf(const BonusAbilitySetting& card) const
    {
        std::string needs = card.GetUnit().ToString() + " "
            + std::to_string(m_Player.Service<WallDefendedBase>().GetCurrentHealth());
        for (const BonusAbilitySettingId& taken :
            m_Player.Service<BonusAbilityService>().GetRolledBonusAbilities())
            needs += "\n" + taken.ToString();
        return TargetOf(card) == CardTarget::Wall ? needs + "\n" + card.GetName() : needs;
    }

    /// But none for the same fighter: that would change what the card adds.
    static BonusAbilities PickAny(BonusAbilities offered, const BonusAbilitySetting& card)
    {
        std::erase_if(
            offered, [&](const BonusAbilitySettingId& other) { return other->GetUnit() == card.GetUnit(); });
        if (offered.empty())
            return {};
        return {offered[eng::sharedRandom().range(size_t(0), offered.size())]};
    }

    Traveller m_Player;
    Rehearsal m_Host;
    const int m_Stage;
    const uint32_t m_Seed;
    int m_Weapon = -1; // the player's own
    std::map<std::string, Battle> m_Without; // by what the card needs
};

} // namespace

std::vector<StageTrial> TryCardsInStage(int stage, uint32_t seed)
{
    return StageTrials(stage, seed).TryAll();
}

} // namespace Corvane
