#include "designer/Career.h"

#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "battle/BattleMessages.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/CardService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/campaign/CastleService.h"
#include "designer/OpenField.h"
#include "designer/Steward.h"
#include "engine/data/Random.h"
#include "quests/UserLevelService.h"

namespace Corvane {

namespace {

class Career final : public ICardChooser {
public:
    Career(const CareerRules& rules, uint32_t seed);
    ~Career() override;
    std::vector<CareerBattle> Play();

private:
    template <class T> T& Service() const { return m_Field.Service<T>(); }
    void Choose(BonusAbilityRollData& roll) override;
    void PlayStages(const CastleSetting& castle, std::vector<CareerBattle>& battles);
    void TryNewWeapon(const Steward& steward, const CastleSetting& castle, int stage,
        std::vector<CareerBattle>& battles); // on that stage
    CareerBattle PlayStage(const CastleSetting& castle, int stage);
    void OnCompleted(const MatchData& match, bool win, const BattleCombatTotals& totals);
    void LookForBosses();

    const CareerRules m_Rules;
    OpenField m_Field;
    Aimer m_Aimer;
    CareerBattle m_Battle{};
    bool m_IsOver = false;
    int m_Army = 0; // enemies in all
};

Career::Career(const CareerRules& rules, uint32_t seed)
    : m_Rules(rules)
    , m_Field(seed)
    , m_Aimer(rules.Hand, m_Field.Context(), seed)
{
    m_Field.Context().Services().Register(*this);
    Messages::Subscribe(BattleMessages::GameplayBattleCompleted, {this, &Career::OnCompleted});
}

Career::~Career()
{
    Messages::Unsubscribe(BattleMessages::GameplayBattleCompleted, {this, &Career::OnCompleted});
    m_Field.Context().Services().Unregister(*this);
}

std::vector<CareerBattle> Career::Play()
{
    const CastleSetting& castle = *Service<CastleService>().GetMainCastleId();
    std::vector<CareerBattle> battles;
    for (const StageDifficulty difficulty : {StageDifficulty::Common, StageDifficulty::Epic}) {
        if (difficulty == StageDifficulty::Epic && !m_Rules.PlaysHard)
            break;
        Service<CastleService>().SetDifficulty(difficulty);
        PlayStages(castle, battles);
    }
    return battles;
}

void Career::PlayStages(const CastleSetting& castle, std::vector<CareerBattle>& battles)
{
    const Steward steward(m_Field.Game.Context());
    const auto all = static_cast<int>(castle.Stages.size());
    for (int stage = 1; stage <= (m_Rules.LastStage > 0 ? std::min(m_Rules.LastStage, all) : all); ++stage) {
        if (m_Rules.TriesNewWeapons)
            TryNewWeapon(steward, castle, stage, battles);
        for (int attempt = 1; attempt <= m_Rules.Tries; ++attempt) {
            battles.push_back(PlayStage(castle, stage));
            battles.back().Try = attempt;
            steward.OpenChestsOf(castle.Stages[static_cast<size_t>(stage - 1)]);
            steward.ClaimQuests();
            steward.OpenChests();
            if (!m_Rules.TriesNewWeapons)
                steward.TakeBetterWeapon();
            if (m_Rules.SpendsRewards)
                steward.Spend();
            if (battles.back().Win)
                break;
        }
    }
}

void Career::TryNewWeapon(
    const Steward& steward, const CastleSetting& castle, int stage, std::vector<CareerBattle>& battles)
{
    constexpr int Battles = 3;
    const std::vector<int> weapons = steward.Weapons();
    const int weapon = static_cast<int>(weapons.size()) - 1;
    if (weapon == 0 || std::ranges::count(battles, weapon, &CareerBattle::Weapon) >= Battles)
        return;
    Service<CardService>().Equip(weapons.back());
    battles.push_back(PlayStage(castle, stage));
    battles.back().Weapon = weapon;
    Service<CardService>().Equip(weapons.front());
}

// --- a battle

CareerBattle Career::PlayStage(const CastleSetting& castle, int stage)
{
    m_Battle = {};
    m_Battle.IsHard = Service<CastleService>().GetSelectedDifficulty() == StageDifficulty::Epic;
    m_Battle.Stage = stage;
    m_Battle.Level = Service<UserLevelService>().GetLevel();
    m_Battle.Power = Service<IGameAttributeProviderService>().GetPlayerCharacterPower();
    m_IsOver = false;
    m_Army = 0;
    const auto match = Service<MatchMakingService>().MakeMatch(
        {.Castle = castle, .Stage = castle.Stages[static_cast<size_t>(stage - 1)]});
    Messages::Publish(BattleMessages::BATTLE_STARTED, match->StageDifficulty);
    GameplayService& gameplay = m_Field.Gameplay();
    const eng::Task<bool> run = gameplay.PrepareGameplay(match);
    const eng::Task<> end = gameplay.WaitForFinish();
    m_Field.SkipWhatNobodySees();
    constexpr int Hour = 3600; // seconds: some battles are long
    m_Field.Game.WaitUntil(
        [&] {
            m_Aimer.OnFrame();
            LookForBosses();
            if (std::exchange(m_IsOver, false))
                gameplay.ExitGameplay(); // no need to look at the result
            return !end.pending();
        },
        "the end of the battle", Hour);
    if (run.pending() || !run.operator co_await().await_resume())
        throw eng::Error(eng::ErrorKind::InvalidState, "stage " + std::to_string(stage) + " can't be played");
    return m_Battle;
}

void Career::LookForBosses()
{
    m_Army = std::max(m_Army, m_Field.Gameplay().GetEnemiesLeft());
    for (const eng::Handle<EnemyBase>& enemy : m_Field.Service<AgentService>().ActiveEnemies())
        if (enemy && enemy->EnemySetting().Class == EnemyClass::Boss) {
            m_Battle.HasBoss = true;
            m_Battle.BossAtWall |= enemy->IsInDistanceToAttack();
        }
}

void Career::Choose(BonusAbilityRollData& roll)
{
    ++m_Battle.Cards;
    m_Battle.LastCard = 1
        - static_cast<float>(m_Field.Gameplay().GetEnemiesLeft()) / static_cast<float>(std::max(m_Army, 1));
    BonusAbilities cards = roll.RolledItems;
    const size_t any = eng::sharedRandom().range(size_t(0), cards.size());
    std::ranges::rotate(cards, cards.begin() + static_cast<ptrdiff_t>(any));
    cards.resize(std::min(cards.size(), static_cast<size_t>(roll.Picks)));
    roll.SelectItems(std::move(cards));
}

void Career::OnCompleted(const MatchData& match, bool win, const BattleCombatTotals&)
{
    m_IsOver = true;
    m_Battle.Win = win;
    m_Battle.Damage = DamageOfBattle(m_Field.Context());
    m_Battle.WallHealth
        = static_cast<float>(match.Health) / static_cast<float>(std::max<int64_t>(match.MaxHealth, 1));
    m_Battle.Progress = match.Completion();
    m_Battle.Seconds = m_Field.Gameplay().GetGameDuration();
    if (win)
        m_Battle.Stars = Service<CastleService>().GetNumberOfStars(match.StageId, match.StageDifficulty);
}

} // namespace

std::vector<CareerBattle> PlayCareer(const CareerRules& rules, uint32_t seed)
{
    return Career(rules, seed).Play();
}

} // namespace Corvane
