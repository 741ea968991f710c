/*
 * Plays a stage through the game's own services and screens: it starts a match, polls until that
 * is over, and taps its way through card choices and results. Begin keeps the match's task in
 * Match, which PlayToTheEnd watches while AnswerScreens deals with the scenery on show. Services
 * of the battle are looked up in the current scene at each call, because the scene changes between
 * hub and field.
 */
#include "battle/run/StagePlayer.h"

#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "abilities/bonus/CardOffer.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/units/WeaponUnit.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/GameService.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageSetting.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/IUserLevelData.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

StagePlayer::StagePlayer(const Phone& phone)
    : Player(phone)
{
    WaitUntil([this] { return Service<ISceneryService>().IsTopSceneryReady(); }, "the first scenery");
    constexpr int AllLevels = 1000;
    Root->GetContext().UserData().Require<IUserLevelData>()->SetLevelAsAnnounced(
        AllLevels); // no news at the hub
}

void StagePlayer::PlayWithoutCards()
{
    // This writes into the one settings object that SettingsManager hands out, so it turns the
    // cards off for every stage and not just for Stage.
    const_cast<BonusAbilityCommonSetting&>(*SettingsManager::Get<BonusAbilityCommonSetting>()).ServiceEnabled
        = false;
}

void StagePlayer::OfferFirst(const std::vector<const char*>& cards)
{
    // Each card gets a rules preset of its own, appended in the given order: two names add two
    // presets with one card each.
    for (const char* card : cards)
        Change(Stage).RollBonusSetup.RulesPreset.emplace_back().RollItemOverride = {CardNamed(card)};
}

void StagePlayer::SetStrength(double health, double attack)
{
    const auto& common = *SettingsManager::Get<GameplayCommonSetting>();
    StageSetting& stage = Change(Stage);
    // Takes over the whole calculated provider first, then replaces just its list of attributes.
    // The list must be set second, or the calculation would overwrite it.
    stage.AttributeProviderSetting
        = Service<CastleService>().CalculateAttributes(Stage, StageDifficulty::Common);
    stage.AttributeProviderSetting.Attributes
        = {{common.EnemyHealthAttributeId, health}, {common.EnemyAttackAttributeId, attack}};
    stage.AttributeRules = StageAttributeRules::UseLocal;
}

void StagePlayer::Begin()
{
    Match = Service<MatchMakingService>().StartGameplay(Stage);
    // A match that cannot be played ends without a battle. Without the first condition the wait
    // would then go on until it timed out.
    WaitUntil([this] { return !Match.pending() || !Service<IInputBlockingService>().IsInputBlocked(); },
        "the battle");
}

void StagePlayer::Aim()
{
    // The aimer is built for the scene of the moment, so it is dropped when no weapon stands
    // there. The next weapon gets one made for its own scene.
    if (!Weapon()) {
        m_Aimer.reset();
        return;
    }
    if (!m_Aimer)
        m_Aimer = std::make_unique<Aimer>(Hand::Steady, *Scene(), 1);
    m_Aimer->OnFrame();
}

void StagePlayer::PlayToTheEnd(const std::function<void()>& act)
{
    WaitUntil(
        [&] {
            // Once the match is over, act is skipped, as the battle it works on may be gone. The
            // screens are still answered in that last pass.
            if (act && Match.pending())
                act();
            AnswerScreens();
            return !Match.pending();
        },
        "the end of the run", 600);
}

void StagePlayer::FightOn()
{
    WaitUntil(
        [this] {
            AnswerScreens();
            return Scenery() == "Hub";
        },
        "the end of the battle", 600);
}

void StagePlayer::AnswerScreens()
{
    // Both answers wait until the screen they found has gone, so one call from a polling loop can
    // last many frames.
    const std::string scenery = Scenery();
    if (IsChoosing())
        ChooseCard();
    else if (scenery == "Win" || scenery == "Lose")
        LeaveResult();
}

void StagePlayer::WaitForHands()
{
    const auto isReady = [this] {
        return Service<ISceneryService>().IsTopSceneryReady()
            && !Service<IInputBlockingService>().IsInputBlocked();
    };
    WaitUntil(isReady, "a screen that takes taps");
    Wait(0.5); // buttons ignore faster taps
}

void StagePlayer::ChooseCard()
{
    LetGo();
    WaitForHands();
    Tap("Offered card");
    Wait(0.5);
    Tap("Take");
    WaitUntil([this] { return !IsChoosing(); }, "the end of the choice");
}

void StagePlayer::TakeCard()
{
    // Fixed waits stand in for IsChoosing here, since that stays true when the next choice opens
    // at once and ChooseCard's final wait would not end.
    Wait(1);
    Tap("Offered card");
    Wait(0.5);
    Tap("Take");
    Wait(1.5);
}

bool StagePlayer::IsChoosing() const
{
    return Scenery() == "CardChoice" || Scenery() == "BossCardChoice";
}

void StagePlayer::LeaveResult()
{
    // The name is kept because either result may be on show, and any other scenery after it counts
    // as the way back.
    const std::string result = Scenery();
    WaitUntil([this] { return Sees("Claim"); }, "the way out");
    WaitForHands();
    Tap("Claim");
    WaitUntil([&] { return Scenery() != result; }, "the way back");
}

void StagePlayer::BackAtTheHub()
{
    EXPECT_EQ(Scenery(), "Hub");
    EXPECT_FALSE(Service<IInputBlockingService>().IsInputBlocked());
    EXPECT_FALSE(Service<IInputBlockingService>().IsBackBlocked());
    EXPECT_TRUE(Service<GameService>().GameRunning()) << "somebody still holds a pause";
    EXPECT_EQ(eng::Time::current().scale(), 1);
}

GameplayService* StagePlayer::FindRun() const
{
    return FindInScene<GameplayService>();
}

WeaponUnit* StagePlayer::Weapon() const
{
    // Null also where the scene has no spawn service, so loops may ask at the hub or during
    // loading.
    const auto* units = FindInScene<UnitSpawnService>();
    return units ? eng::as<WeaponUnit>(units->GetMainWeapon()) : nullptr;
}

float StagePlayer::WallHealth() const
{
    return FindInScene<WallDefendedBase>()->GetHealthPercentage();
}

void StagePlayer::HurtWall(double share)
{
    auto& wall = InBattle<WallDefendedBase>();
    // The effect is added to the health, hence the minus sign: a share of 0.25 on a wall of 200
    // gives -50, and a share of 1 takes the full health.
    wall.AttackActionAgent().DirectResourceEffect(
        SettingsManager::Get<GameplayCommonSetting>()->HealthResourceGroupId,
        -share * static_cast<double>(wall.GetMaxHealth()));
}

IContext* StagePlayer::Scene() const
{
    return Service<IContextProvider>().GetCurrentSceneContext();
}

// Get is used rather than Require so that callers such as Weapon can meet a missing service as
// null. The template is defined here, so only this file can instantiate it.
template <class T> T* StagePlayer::FindInScene() const
{
    return Scene()->Services().Get<T>();
}

int StagePlayer::Energy() const
{
    return Service<IInventoryController>().GetItemsCountByID(
        SettingsManager::Get<ItemSettingsCollection>()->EnergyID);
}

} // namespace Corvane
