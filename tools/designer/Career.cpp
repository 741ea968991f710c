#include "designer/Career.h"

#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "abilities/loot/ChestService.h"
#include "battle/BattleMessages.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/CardService.h"
#include "cards/CardUpgradeService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/ElementFusionService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkinService.h"
#include "designer/NoTutorials.h"
#include "engine/app/Engine.h"
#include "engine/data/Random.h"
#include "framework/scenes/ISceneService.h"
#include "game/Game.h"
#include "inventory/items/UnitInventory.h"
#include "quests/UserLevelService.h"
#include "quests/system/QuestSystemService.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/ISceneryService.h"

#include <filesystem>
#include <unistd.h>

namespace Corvane {

namespace {

constexpr double Frame = 1 / 30.; // seconds, as on a slow phone

/// A folder for the player's files, gone with it.
class SaveFolder {
public:
    explicit SaveFolder(uint32_t seed)
        : m_Path(std::filesystem::temp_directory_path()
              / ("bastionfall-career-" + std::to_string(getpid()) + '-' + std::to_string(seed)))
    {
    }
    SaveFolder(const SaveFolder&) = delete;
    ~SaveFolder() { std::filesystem::remove_all(m_Path); }
    std::string Path() const { return m_Path.string(); }

private:
    std::filesystem::path m_Path;
};

class Career final : public ICardChooser {
public:
    explicit Career(uint32_t seed);
    ~Career() override;
    std::vector<CareerBattle> Play(const CareerRules& rules);

private:
    template <class T> T& Service() const { return *m_Game.GetContext().Services().Require<T>(); }
    void OpenField();
    void Choose(BonusAbilityRollData& roll) override;
    void PlayStages(
        const CastleSetting& castle, const CareerRules& rules, std::vector<CareerBattle>& battles);
    CareerBattle PlayStage(const CastleSetting& castle, int stage);
    void OnCompleted(const MatchData& match, bool win, const BattleCombatTotals& totals);
    void OpenChests(const StageSettingId& stage) const;
    void ClaimQuests() const;
    void OpenChestsOfInventory() const;
    void Spend() const;
    bool BuyOneUpgrade() const;
    bool UpgradeBonus(const BonusAbilityAttributes& card) const;
    void Fuse(const InventoryItemCreateData& wanted) const;

    const SaveFolder m_Folder;
    const NoTutorials m_NoTutorials;
    eng::Engine m_Engine;
    Game& m_Game;
    CareerBattle m_Battle{};
    GameplayService* m_Gameplay = nullptr;
    bool m_IsOver = false;
};

Career::Career(uint32_t seed)
    : m_Folder(seed)
    , m_Engine({.utcTicks = eng::DateTime(2024, 5, 1, 12).ticks(),
          .files = {.dataFolder = m_Folder.Path(), .exactWrites = true}})
    , m_Game(eng::create("Game").add<Game>())
{
    eng::sharedRandom().seed(seed);
    while (!m_Game.IsStarted() || !Service<ISceneryService>().IsTopSceneryReady())
        m_Engine.advance(Frame);
    m_Game.GetContext().Services().Register(*this);
    OpenField();
    Messages::Subscribe(BattleMessages::GameplayBattleCompleted, {this, &Career::OnCompleted});
}

Career::~Career()
{
    Messages::Unsubscribe(BattleMessages::GameplayBattleCompleted, {this, &Career::OnCompleted});
    m_Game.GetContext().Services().Unregister(*this);
    eng::App::current().quit();
    m_Engine.advance(Frame);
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
    const auto all = static_cast<int>(castle.Stages.size());
    for (int stage = 1; stage <= (rules.LastStage > 0 ? std::min(rules.LastStage, all) : all); ++stage) {
        for (int attempt = 1; attempt <= rules.Tries; ++attempt) {
            battles.push_back(PlayStage(castle, stage));
            battles.back().Try = attempt;
            OpenChests(castle.Stages[static_cast<size_t>(stage - 1)]);
            ClaimQuests();
            if (rules.SpendsRewards)
                Spend();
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
    while (end.pending()) {
        m_Engine.advance(Frame);
        if (std::exchange(m_IsOver, false))
            m_Gameplay->ExitGameplay(); // no need to look at the result
    }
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
    const eng::Task<> opened = scenes.LoadScene(request, ISceneService::Switch::Yes).Finished;
    while (opened.pending())
        m_Engine.advance(Frame);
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

// --- what it brought

void Career::OpenChests(const StageSettingId& stage) const
{
    StageRewards& rewards = Service<CastleService>().Rewards();
    for (const StageClearRewardType chest : AllChests)
        if (rewards.GetStageClearRewardState(stage, chest) == StageClearRewardState::Unlocked)
            rewards.TakeStageReward(stage, chest);
}

void Career::ClaimQuests() const
{
    for (const auto& id : SettingsManager::Get<QuestSystemVendorSettingCollection>()->GetAllSettingIds()) {
        QuestVendor& vendor = Service<QuestSystemService>().GetVendor(id);
        vendor.Update();
        for (const Quest* quest : vendor.GetQuests())
            vendor.ClaimReward(quest->SettingsId());
        for (size_t i = 0; i < vendor.Settings().Rewards.size(); ++i)
            vendor.ClaimBigReward(i);
    }
    OpenChestsOfInventory();
}

void Career::OpenChestsOfInventory() const
{
    auto& inventory = Service<IInventoryController>();
    for (const ItemPointer& chest : inventory.GetItems(ItemCategory::Chest, true))
        for (int left = chest->GetCount(); left > 0; --left) {
            inventory.Consume(chest->ItemUID(), 1);
            Service<ChestService>().CollectReward(
                ChestSettingId(chest->GetSettingsID().GetGuid()), ChestService::Nested::Open);
        }
}

/// One step of each kind in turn, until nothing can be paid any more.
void Career::Spend() const
{
    while (Service<UserLevelService>().HasLevelToAnnounce())
        Service<UserLevelService>().ProcessLevelUp();
    for (const ItemPointer& gem : Service<IInventoryController>().GetItems(ItemCategory::Gem))
        Service<CharacterInventoryService>().TryToEquipGem(gem->ItemUID());
    constexpr int MostSteps = 1000; // data may sell something for nothing
    for (int step = 0; step < MostSteps && BuyOneUpgrade(); ++step)
        ;
}

bool Career::BuyOneUpgrade() const
{
    auto& cards = Service<CardService>();
    auto& bonuses = Service<CardUpgradeService>();
    auto& wall = Service<WallSkinService>();
    auto& castle = Service<CastleSkinService>();
    auto& gear = Service<CharacterInventoryService>();
    bool bought = false;
    for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero})
        for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Only)) {
            const UnitInventoryItem& card = *cards.GetCard(uid);
            if (!card.GetSettings<BaseUnitSetting>()->ReachedMaxLevel(card.GetLevel()) && cards.LevelUp(uid))
                bought = true;
            for (const auto& bonus : bonuses.GetCards(UnitSettingId(card.GetSettingsID().GetGuid())))
                if (UpgradeBonus(*bonus.operator->()))
                    bought = true;
        }
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        if (gear.CanUpgrade(slot) && gear.TryToUpgrade(slot))
            bought = true;
    if (wall.CanUpgradeWall() && wall.UpgradeWall())
        bought = true;
    for (const WallSkillSettingId& skill : wall.GetAllSkills())
        if (wall.CanUpgradeSkill(skill) && wall.UpgradeWallSkill(skill))
            bought = true;
    if (castle.CanUpgradeCastle() && castle.UpgradeCastle())
        bought = true;
    return bought;
}

bool Career::UpgradeBonus(const BonusAbilityAttributes& card) const
{
    auto& bonuses = Service<CardUpgradeService>();
    if (bonuses.IsUnlocked(card))
        for (const InventoryItemCreateData& part : bonuses.GetPrice(card))
            Fuse(part);
    return bonuses.Upgrade(card);
}

/// Makes what is missing out of the grade below, if there is enough of that.
void Career::Fuse(const InventoryItemCreateData& wanted) const
{
    const int missing = wanted.Count - Service<IInventoryController>().GetItemsCountByID(wanted.Sid);
    if (missing < 1)
        return;
    auto& fusion = Service<ElementFusionService>();
    const auto& settings = *SettingsManager::Get<CardUpgradeSettings>();
    std::vector<CardUpgradeCurrencies> sets{settings.Universal};
    for (const CardUpgradeElementCurrencies& element : settings.Elements)
        sets.push_back(element.Currencies);
    for (const CardUpgradeCurrencies& set : sets)
        for (const ItemSettingsID& source : {set.Tier1, set.Tier2})
            if (const auto conversion = fusion.GetConversion(source);
                conversion && conversion->Target == wanted.Sid) {
                Fuse({source, missing * conversion->Recipe.InputAmount});
                fusion.Fuse(source, missing);
            }
}

} // namespace

std::vector<CareerBattle> PlayCareer(const CareerRules& rules, uint32_t seed)
{
    return Career(seed).Play(rules);
}

} // namespace Corvane
