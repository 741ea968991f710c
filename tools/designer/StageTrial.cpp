/*
 * Finds out by simulated battles what bonus cards add in one stage, to set beside what they
 * promise. StageTrials brings a player up to the stage and fights at most twice for a card: once
 * taking it, and once with the same choices but without it. A Scribe listens to each battle and
 * gathers Deeds from the moment the card is due, and Measure turns the pair into the unit of the
 * promise. Rehearsal keeps the outcomes from the campaign, so that the next battle starts from the
 * same place.
 */
#include "designer/StageTrial.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/CardTarget.h"
#include "battle/agents/IBattleListener.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/GameFinishData.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/CardService.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "cards/estimates/CardDeeds.h"
#include "castle/campaign/CastleService.h"
#include "designer/CardPath.h"
#include "designer/Resident.h"
#include "engine/data/Random.h"
#include "inventory/items/UnitInventory.h"
#include "settings/SettingsManager.h"

#include <map>
#include <numeric>

namespace Corvane {

namespace {

/// What everybody did in a battle, from the moment on that is looked at.
struct Deeds {
    struct Fighter {
        std::vector<double> Damage{}; // that enemies lost, in each second
        int Hits = 0;
        bool IsOfSide = false; // a weapon or a hero

        double GetDamage(int seconds) const // the first ones
        {
            // The list ends with the fighter's last hit, so it may be shorter than the time asked
            // for; the rest counts as nothing.
            const auto end = Damage.begin() + std::min(seconds, static_cast<int>(Damage.size()));
            return std::accumulate(Damage.begin(), end, 0.);
        }
    };
    std::map<eng::Guid, Fighter> Fighters; // by their settings, or those of the wall or the leader
    eng::Guid Wall, Leader;
    std::vector<double> Enemies; // the health of each, as they came
    double Mended = 0; // by the card, at once
    int Seconds = 0;

    const Fighter& Of(const eng::Guid& owner) const
    {
        static const Fighter Nobody;
        const auto found = Fighters.find(owner);
        return found == Fighters.end() ? Nobody : found->second;
    }
    double GetHealth(size_t enemies) const // of the first ones
    {
        // The count must not exceed the size of Enemies; Measure takes the smaller one of both
        // battles for that.
        return std::accumulate(Enemies.begin(), Enemies.begin() + static_cast<ptrdiff_t>(enemies), 0.);
    }
};

class Scribe final : public IBattleListener {
public:
    explicit Scribe(const GameplayService& battle)
        : m_Battle(battle)
    {
    }
    void Begin() // what was before doesn't count
    {
        // IsOfSide is kept, because it is set when a unit spawns, and those already on the field
        // don't spawn again.
        for (auto& [owner, fighter] : Seen.Fighters)
            fighter = {.IsOfSide = fighter.IsOfSide};
        Seen.Enemies.clear();
        m_Start = m_Battle.GetGameDuration();
    }
    Deeds End(int battleSeconds)
    {
        Seen.Seconds = battleSeconds - m_Start;
        return std::move(Seen);
    }
    Deeds Seen;

private:
    void AgentDamage(const eng::Guid& owner, const eng::Guid&, int64_t change, int64_t hit) override
    {
        if (hit >= 0)
            return; // enemies heal each other too
        Deeds::Fighter& fighter = Seen.Fighters[owner];
        // The last entry is the running second, and seconds without a hit are filled with 0. With
        // a start at second 40, a hit at second 43 makes 4 entries and goes into index 3.
        fighter.Damage.resize(static_cast<size_t>(m_Battle.GetGameDuration() - m_Start + 1));
        fighter.Damage.back() -= static_cast<double>(change);
        ++fighter.Hits;
    }
    void EnemySpawned(EnemyBase& enemy) override
    {
        Seen.Enemies.push_back(static_cast<double>(enemy.GetMaxHealth()));
    }
    void UnitSpawned(UnitBase& unit) override
    {
        const BaseUnitSetting& setting = unit.UnitSetting();
        // Traps get an entry too, but GetDamage leaves them out when it sums up the whole side.
        Seen.Fighters[setting.GetGuid()].IsOfSide = setting.m_CardType != UnitCardType::Trap;
    }

    const GameplayService& m_Battle;
    int m_Start = 0; // second of the battle
};

/// By whom the card is for, in the first seconds.
double GetDamage(const BonusAbilitySetting& card, CardTarget target, const Deeds& deeds, int seconds)
{
    if (target == CardTarget::Unit)
        return deeds.Of(card.GetUnit().GetGuid()).GetDamage(seconds);
    if (target == CardTarget::Wall)
        return deeds.Of(deeds.Wall).GetDamage(seconds);
    if (target == CardTarget::Leader)
        return deeds.Of(deeds.Leader).GetDamage(seconds);
    double sum = 0;
    for (const auto& [owner, fighter] : deeds.Fighters)
        sum += fighter.IsOfSide ? fighter.GetDamage(seconds) : 0;
    return sum;
}

/// In the unit of the promise. Who loses sooner has met fewer enemies: only what both battles have had is
/// compared.
double Measure(const CardPromise& promise, const BonusAbilitySetting& card, CardTarget target,
    const Deeds& without, const Deeds& with)
{
    switch (promise.Kind) {
    case CardPromiseKind::TrapHit: {
        // The average hit needs the battle with the card alone. Without a hit the divisor of 1
        // avoids dividing by zero.
        const Deeds::Fighter& trap = with.Of(card.GetUnit().GetGuid());
        return trap.GetDamage(with.Seconds) / std::max(trap.Hits, 1);
    }
    case CardPromiseKind::Weaker: {
        // The share of health lost by the enemies that both battles met is applied to all that
        // came without the card. If the first 10 have 1000 without it and 900 with it, kept is
        // 0.9; with 1200 in all over 60 s that makes 0.1 * 1200 / 60 = 2 per second.
        const size_t enemies = std::min(without.Enemies.size(), with.Enemies.size());
        const double kept = with.GetHealth(enemies) / std::max(without.GetHealth(enemies), 1.);
        return (1 - kept) * without.GetHealth(without.Enemies.size()) / std::max(without.Seconds, 1);
    }
    case CardPromiseKind::Health:
        return with.Mended;
    default: {
        // Battles of 60 and 45 s are compared over their first 45: damage of 9000 with the card
        // and 7200 without gives 1800 / 45 = 40 per second. It is negative if less damage was done
        // with the card.
        const int seconds = std::max(std::min(without.Seconds, with.Seconds), 1);
        return (GetDamage(card, target, with, seconds) - GetDamage(card, target, without, seconds)) / seconds;
    }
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
        // Answers with the stage alone and doesn't call the campaign's own Finish, so the outcome
        // isn't entered there.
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
    // The seed decides about the player, the random numbers and how late the card comes: seed % 4
    // * 2 gives 0, 2, 4 or 6 choices before it, so with a seed of 7 it comes after 6.
    StageTrials(int stage, uint32_t seed)
        : m_Resident(Hand::Clumsy, seed)
        , m_Player(m_Resident.Player())
        , m_Host(m_Player.Service<IRunHost>())
        , m_Stage(stage)
        , m_Seed(seed)
        , m_ChoicesBefore(stage > 1 ? seed % 4 * 2 : 0) // the first stage is soon over
    {
        m_Resident.LiveUntil(stage - 1);
        auto& cards = m_Player.Service<CardService>();
        m_Weapon = cards.GetEquipped();
        // Raises the other unlocked weapons to the level of the equipped one, as cards for them
        // are tried with them. The price is handed out before each step, so the player's savings
        // needn't suffice.
        for (const int uid : cards.GetCompleteCardList(UnitCardType::Weapon, CardService::Unlocked::Only))
            while (cards.GetCard(uid)->GetLevel() < cards.GetCard(m_Weapon)->GetLevel()) {
                m_Player.Service<IInventoryController>().ClaimReward(cards.GetPrice(uid));
                cards.LevelUp(uid); // as if the player had liked it best
            }
    }

    std::vector<StageTrial> TryAll()
    {
        std::vector<StageTrial> trials;
        // Counts skipped cards too, so that Card is the position in the whole collection.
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
        Choices Taken;
        std::string Needs; // battles with the same ones differ only by the card
        CardPromise Promise;
        bool IsOffered = false;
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
        // A card for a weapon is tried with that weapon, others with the player's own. That one is
        // equipped anew, since the card before may have changed it.
        const UnitInventoryItem* weapon = isOfWeapon ? cards.GetCard(unit) : cards.GetCard(m_Weapon);
        if (!weapon || !weapon->IsUnlocked())
            return false;
        cards.Equip(weapon->ItemUID());
        return true;
    }

    /// None: the stage never offers it, or ends too soon to tell.
    std::optional<StageTrial> Try(const BonusAbilitySettingId& card)
    {
        constexpr int FairWhile = 30; // seconds
        const Battle with = Fight(card, Takes::TheCard);
        if (!with.IsOffered)
            return {};
        Deeds nobody; // who isn't there does nothing
        nobody.Seconds = with.Done.Seconds;
        // A card that brings a unit is compared with no deeds at all over the same time, so its
        // target's damage counts in full and no second battle is needed.
        const bool bringsUnit = card->GetSettingType() == BonusAbilitySettingType::SpawnUnit;
        // Fight runs before the map makes the new entry, as the right side of an assignment is
        // evaluated first. It looks for the same needs itself, and an empty entry would replace
        // the choices handed over.
        if (!bringsUnit && !m_Without.contains(with.Needs))
            m_Without[with.Needs] = Fight(card, Takes::Nothing, with.Taken);
        const Deeds& without = bringsUnit ? nobody : m_Without[with.Needs].Done;
        if (std::min(without.Seconds, with.Done.Seconds) < FairWhile)
            return {};
        // A trap promises the hit itself, the others a difference: from 100 to 120 is a promise of
        // 20. The leading 0 is replaced by TryAll.
        const auto& [kind, who, now, then] = with.Promise;
        return StageTrial{0, m_Stage, kind, kind == CardPromiseKind::TrapHit ? then : std::abs(then - now),
            Measure(with.Promise, *card, TargetOf(*card), without, with.Done)};
    }

    // Fights the stage once, in three phases: Before, Preparing while the card is brought about,
    // and After. OnFrame moves from one to the next, and Choose answers accordingly. Both refer to
    // locals of this function, which live until m_Player.Fight returns.
    Battle Fight(const BonusAbilitySettingId& card, Takes takes, Choices taken = {})
    {
        auto& services = m_Player.Field().Context().Services();
        const GameplayService& gameplay = m_Player.Field().Gameplay();
        Scribe scribe(gameplay);
        services.Register(scribe);
        // Declared after scribe and so destroyed before it: the listener is unregistered while it
        // still exists.
        const eng::Subscription leaves([&] { services.Unregister(scribe); });
        Battle battle;
        enum class Phase { Before, Preparing, After } phase = Phase::Before;
        Traveller::Guide guide;
        guide.OnFrame = [&] {
            // Comes true at most once, when the planned number of choices is made. If the stage
            // ends sooner, IsOffered stays false and Try gives no trial.
            const bool isDue = phase == Phase::Before && battle.Taken.size() == m_ChoicesBefore
                && m_Player.Service<GameService>().GameRunning();
            if (!isDue || gameplay.GetMatchData()->IsOver())
                return;
            phase = Phase::Preparing;
            const eng::Subscription pause = m_Player.Service<GameService>().PauseGame();
            battle.IsOffered = TakeCardsBefore(m_Player.Field(), card);
            if (!battle.IsOffered) { // some only come to who has lost much of his wall
                m_Player.Field().HurtWall(0.4);
                battle.IsOffered = TakeCardsBefore(m_Player.Field(), card);
            }
            if (!battle.IsOffered)
                return m_Player.Field().Gameplay().LeaveGameplay();
            // Both are read before Take, since they have to describe the player without the card.
            battle.Promise = m_Player.Service<ICardForecast>().GetPromise(*card);
            battle.Needs = NeedsOf(*card);
            // An earlier battle with the same needs sets the choices from here on. With 2 made and
            // 5 known, those at index 2 to 4 are repeated; afterwards PickAny decides.
            if (const auto known = m_Without.find(battle.Needs); known != m_Without.end())
                taken = known->second.Taken;
            scribe.Begin();
            scribe.Seen.Wall = GetWallOwner(m_Player.Field().Context());
            scribe.Seen.Leader = m_Player.Service<ICharacterService>().GetEquippedCharacter()->m_AF.GetGuid();
            if (takes == Takes::TheCard)
                scribe.Seen.Mended = Take(card);
            // Preparing and taking the card may draw different amounts of random numbers in the
            // two battles. Seeding again lets both go on from the same ones.
            eng::sharedRandom().seed(m_Seed);
            phase = Phase::After;
        };
        guide.Choose = [&](const BonusAbilityRollData& roll) {
            // Choices during the preparation take nothing and aren't recorded, which would shift
            // the index by which the two battles are matched.
            if (phase == Phase::Preparing)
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
        battle.Done = scribe.End(seconds);
        return battle;
    }

    /// Answers how much health the wall gained.
    double Take(const BonusAbilitySettingId& card)
    {
        const auto& wall = m_Player.Service<WallDefendedBase>();
        // Read before and after the wait, so a wall that goes from 600 to 750 gives 150.
        const int64_t before = wall.GetCurrentHealth();
        m_Player.Field().Game.WaitFor(m_Player.Service<BonusAbilityService>().TakeCard(card));
        return static_cast<double>(wall.GetCurrentHealth() - before);
    }

    std::string NeedsOf(const BonusAbilitySetting& card) const
    {
        // Cards for the same unit, met with equal wall health and the same cards taken, get the
        // same text and share one battle without them. A card for the wall adds its name, so it
        // doesn't share with those of other names.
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
        // If the whole offer was for that fighter, no card is taken.
        if (offered.empty())
            return {};
        return {offered[eng::sharedRandom().range(size_t(0), offered.size())]};
    }

    // Has to stay first: members are made in this order, and m_Player and m_Host are drawn from
    // it.
    Resident m_Resident;
    Traveller& m_Player;
    Rehearsal m_Host;
    const int m_Stage;
    const uint32_t m_Seed;
    const size_t m_ChoicesBefore; // the card is taken
    int m_Weapon = -1; // the player's own
    std::map<std::string, Battle> m_Without; // by what the card needs
};

} // namespace

std::vector<StageTrial> TryCardsInStage(int stage, uint32_t seed)
{
    return StageTrials(stage, seed).TryAll();
}

} // namespace Corvane
