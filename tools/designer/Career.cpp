#include "designer/Career.h"

#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "battle/BattleMessages.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/campaign/CastleService.h"
#include "designer/HeadlessGame.h"
#include "designer/Steward.h"
#include "engine/data/Random.h"
#include "framework/scenes/ISceneService.h"
#include "quests/UserLevelService.h"

namespace Corvane {

namespace {

class Career final : public ICardChooser {
public:
    explicit Career(uint32_t seed);
    ~Career() override;
    std::vector<CareerBattle> Play(const CareerRules& rules);

private:
    template <class T> T& Service() const { return m_Game.Service<T>(); }
    void OpenField();
    void Choose(BonusAbilityRollData& roll) override;
    void PlayStages(
        const CastleSetting& castle, const CareerRules& rules, std::vector<CareerBattle>& battles);
    CareerBattle PlayStage(const CastleSetting& castle, int stage);
    void OnCompleted(const MatchData& match, bool win, const BattleCombatTotals& totals);

    HeadlessGame m_Game{{.Frame = 1 / 30.}}; // as on a slow phone
    CareerBattle m_Battle{};
    GameplayService* m_Gameplay = nullptr;
    bool m_IsOver = false;
};

Career::Career(uint32_t seed)
{
    eng::sharedRandom().seed(seed);
    m_Game.WaitForFirstScenery();
    m_Game.Context().Services().Register(*this);
    OpenField();
    Messages::Subscribe(BattleMessages::GameplayBattleCompleted, {this, &Career::OnCompleted});
}

Career::~Career()
{
    Messages::Unsubscribe(BattleMessages::GameplayBattleCompleted, {this, &Career::OnCompleted});
    m_Game.Context().Services().Unregister(*this);
}

std::vector<CareerBattle> Career::Play(const CareerRules& rules)
{
    const CastleSetting& castle = *Service<CastleService>().GetMainCastleId().operator->();
    std::vector<CareerBattle> battles;
    for (const StageDifficulty difficulty : {StageDifficulty::Common, StageDifficulty::Epic}) {
        if (difficulty == StageDifficulty::Epic && !rules.PlaysHard)
            break;
        Service<CastleService>().SetDifficulty(difficulty);
        PlayStages(castle, rules, battles);
    }
    return battles;
}

void Career::PlayStages(
    const CastleSetting& castle, const CareerRules& rules, std::vector<CareerBattle>& battles)
{
    const Steward steward(m_Game.Context());
    const auto all = static_cast<int>(castle.Stages.size());
    for (int stage = 1; stage <= (rules.LastStage > 0 ? std::min(rules.LastStage, all) : all); ++stage) {
        for (int attempt = 1; attempt <= rules.Tries; ++attempt) {
            battles.push_back(PlayStage(castle, stage));
            battles.back().Try = attempt;
            steward.OpenChestsOf(castle.Stages[static_cast<size_t>(stage - 1)]);
            steward.ClaimQuests();
            steward.OpenChests();
            if (rules.SpendsRewards)
                steward.Spend();
            if (battles.back().Win)
                break;
        }
    }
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
    const auto match = Service<MatchMakingService>().MakeMatch(
        {.Castle = castle, .Stage = castle.Stages[static_cast<size_t>(stage - 1)]});
    Messages::Publish(BattleMessages::BATTLE_STARTED, match->StageDifficulty);
    const eng::Task<bool> run = m_Gameplay->PrepareGameplay(match);
    const eng::Task<> end = m_Gameplay->WaitForFinish();
    constexpr int Hour = 3600; // seconds: some battles are long
    m_Game.WaitUntil(
        [&] {
            if (std::exchange(m_IsOver, false))
                m_Gameplay->ExitGameplay(); // no need to look at the result
            return !end.pending();
        },
        "the end of the battle", Hour);
    if (run.pending() || !run.operator co_await().await_resume())
        throw eng::Error(eng::ErrorKind::InvalidState, "stage " + std::to_string(stage) + " can't be played");
    return m_Battle;
}

/// One field for all battles, without the screens of the game: they would take most of the time.
void Career::OpenField()
{
    auto& scenes = Service<ISceneService>();
    SceneRequest request;
    request.SceneId.setText("Scenes/GameplayScene");
    request.Type = LoadingType::OnlyThisAndAdditiveAreLoaded;
    m_Game.WaitFor(scenes.LoadScene(request, ISceneService::Switch::Yes).Finished);
    m_Gameplay = scenes.GetSceneContext(request.SceneId)->Services().Require<GameplayService>();
}

void Career::Choose(BonusAbilityRollData& roll)
{
    const size_t any = eng::sharedRandom().range(size_t(0), roll.RolledItems.size());
    roll.SelectItems({roll.RolledItems[any]});
}

void Career::OnCompleted(const MatchData& match, bool win, const BattleCombatTotals&)
{
    m_IsOver = true;
    m_Battle.Win = win;
    m_Battle.WallHealth
        = static_cast<float>(match.Health) / static_cast<float>(std::max<int64_t>(match.MaxHealth, 1));
    m_Battle.Seconds = m_Gameplay->GetGameDuration();
    if (win)
        m_Battle.Stars = Service<CastleService>().GetNumberOfStars(match.StageId, StageDifficulty::Common);
}

} // namespace

std::vector<CareerBattle> PlayCareer(const CareerRules& rules, uint32_t seed)
{
    return Career(seed).Play(rules);
}

} // namespace Corvane
