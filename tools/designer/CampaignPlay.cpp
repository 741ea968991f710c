#include "designer/CampaignPlay.h"

#include "abilities/loot/RollTableService.h"
#include "cards/ICardService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/wall/WallSkinService.h"
#include "designer/GameData.h"
#include "designer/HeadlessGame.h"
#include "designer/Resident.h"
#include "engine/app/FolderClaim.h"
#include "engine/data/Random.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/TokenSettings.h"
#include "settings/SettingsManager.h"
#include "tutorial/TutorialSetting.h"
#include "tutorial/TutorialUserData.h"

#include <sstream>

namespace Corvane {

namespace {

class Campaign {
public:
    explicit Campaign(IContext& context)
        : m_Castle(context.Service<CastleService>())
        , m_Rewards(context.Service<StageRewards>())
        , m_Inventory(context.Service<IInventoryController>())
        , m_Wall(context.Service<WallSkinService>())
        , m_Rolls(context.Service<RollTableService>())
        , m_Cards(context.Service<ICardService>())
        , m_Tokens(*context.Settings().Require<TokenSettingCollection>())
        , m_Coins(context.Settings().Require<ItemSettingsCollection>()->CoinID)
    {
    }

    std::string Play(const std::string& step)
    {
        if (step.starts_with("roll "))
            return step + ":\n" + Roll(step.substr(5));
        std::istringstream words(step);
        std::string what;
        int first = 0;
        float share = 100; // percent
        words >> what >> first;
        int last = first;
        if (words.peek() == '-') {
            words.ignore();
            words >> last;
        }
        words >> share;
        const std::vector<StageSettingId>& stages = m_Castle.GetMainCastleId()->Stages;
        if (first < 1 || last < first || last > static_cast<int>(stages.size()))
            throw eng::Error(eng::ErrorKind::Argument, "there is no such stage: " + step);
        std::string text;
        for (int number = first; number <= last; ++number)
            text += what + " " + std::to_string(number) + ": "
                + PlayStage(what, stages[static_cast<size_t>(number - 1)], share / 100);
        return text;
    }

    std::string Describe() const
    {
        std::string text;
        for (const StageSettingId& stage : m_Castle.GetMainCastleId()->Stages)
            text += DescribeStage(stage);
        const WallSetup wall = m_Wall.GetWallSetup();
        double health = wall.Health.V;
        for (const ItemAttribute& attribute : wall.Attributes.Attributes)
            if (attribute.Sid == wall.Health.Sid)
                health += attribute.V;
        return text
            + eng::format("the wall has {0} health at level {1}, the player {2} coins\n", health, wall.Level,
                m_Inventory.GetItemsCountByID(m_Coins));
    }

private:
    std::string PlayStage(const std::string& what, const StageSettingId& stage, float share)
    {
        if (what == "win")
            return End(stage, StageDifficulty::Common, share, 1);
        if (what == "hard")
            return End(stage, StageDifficulty::Epic, share, 1);
        if (what == "lose")
            return End(stage, StageDifficulty::Common, 0, share);
        if (what == "open")
            return Open(stage);
        throw eng::Error(eng::ErrorKind::Argument, "win, hard, lose, open, roll or live, not " + what);
    }

    std::string End(const StageSettingId& stage, StageDifficulty difficulty, float wall, float waves)
    {
        if (!m_Castle.IsStageUnlocked(stage, difficulty))
            return "it is locked\n";
        m_Castle.UpdateStageData(stage, wall, 60, difficulty);
        return DescribeItems(m_Rewards.ClaimStageReward(stage, difficulty, waves).Rewards);
    }

    std::string Open(const StageSettingId& stage)
    {
        std::string text;
        for (const StageClearRewardType chest : AllChests)
            if (m_Rewards.GetStageClearRewardState(stage, chest) == StageClearRewardState::Unlocked)
                text += DescribeItems(m_Rewards.TakeStageReward(stage, chest).Rewards);
        return text.empty() ? "no chest waits\n" : text;
    }

    /// "100000 Stage Drops": how often each thing of that table comes, for a player who has everything open;
    /// this one has all fighters from then on.
    std::string Roll(const std::string& countAndTable)
    {
        for (const auto& token : m_Tokens.GetAllSettingIds())
            if (const auto* unlock = dynamic_cast<const UnitCardUnlockTokenSetting*>(token.GetSettings()))
                m_Cards.UseUnlockToken(*unlock, 0);
        std::istringstream words(countAndTable);
        int count = 0;
        std::string name;
        words >> count >> std::ws;
        std::getline(words, name);
        const auto table = Named<RollTableSettingId>("RollTables/Tables/" + name);
        std::map<std::string, std::pair<int, int64_t>> drops; // rolls with it, and all of its counts
        for (const std::string& item : EverythingIn(*table))
            drops[item];
        eng::sharedRandom().seed(1);
        constexpr int Grown = 100; // more than any level that opens something
        for (int i = 0; i < count; ++i)
            for (const InventoryItemCreateData& item :
                m_Rolls.GetItems(table, {.PlayerLevel = Grown, .ProgressLevel = Grown})) {
                auto& [rolls, sum] = drops[item.Sid.ToString()];
                ++rolls;
                sum += item.Count;
            }
        std::string text;
        for (const auto& [item, drop] : drops)
            text += drop.first == 0 ? "  " + item + " never\n"
                                    : eng::format("  {0} in {1:0.0} %, {2:0.0} each time\n", item,
                                          100. * drop.first / count, 1. * drop.second / drop.first);
        return text;
    }

    static std::vector<std::string> EverythingIn(const RollTableSetting& table)
    {
        std::vector<std::string> names;
        const auto add = [&names](const std::vector<ItemRoll>& rolls) {
            for (const ItemRoll& roll : rolls) {
                if (roll.Group.IsEmpty())
                    names.push_back(roll.Item.ToString());
                else
                    for (size_t i = 0; i < roll.Group->GetChildCount(); ++i)
                        names.push_back(roll.Group->GetChild(i).GetName());
            }
        };
        for (const RollGroup& group : table.m_Groups) {
            add(group.m_GenericItems.Items);
            for (const GuaranteedItemRollSetup& sure : group.m_GuaranteedItems)
                add(sure.PossibleItems);
        }
        return names;
    }

    static std::string DescribeItems(const ItemList& items)
    {
        std::string text;
        for (const InventoryItemCreateData& item : items)
            text += (text.empty() ? "" : ", ") + std::to_string(item.Count) + " " + item.Sid.ToString();
        return (text.empty() ? "nothing" : text) + "\n";
    }

    /// "  01 Wheat Fields: **-*, also hard; chests: open, open, -, closed". The last are those of the hard
    /// difficulty.
    std::string DescribeStage(const StageSettingId& stage) const
    {
        if (!m_Castle.IsStageUnlocked(stage, StageDifficulty::Common))
            return "  " + stage->GetName() + ": locked\n";
        std::string stars, chests;
        for (const StageClearRewardType chest : AllChests) {
            const StageClearRewardState state = m_Rewards.GetStageClearRewardState(stage, chest);
            const bool hasStar = state != StageClearRewardState::Locked;
            stars += hasStar ? '*' : '-';
            chests += chests.empty() ? "" : ", ";
            chests += !hasStar ? "-" : state == StageClearRewardState::Collected ? "open" : "closed";
        }
        const bool isHardOpen = m_Castle.IsStageUnlocked(stage, StageDifficulty::Epic);
        return "  " + stage->GetName() + ": " + stars + (isHardOpen ? ", also hard" : "")
            + "; chests: " + chests + "\n";
    }

    CastleService& m_Castle;
    StageRewards& m_Rewards;
    IInventoryController& m_Inventory;
    WallSkinService& m_Wall;
    const RollTableService& m_Rolls;
    ICardService& m_Cards;
    const TokenSettingCollection& m_Tokens;
    ItemSettingsID m_Coins;
};

/// The saved game, for steps that need no battle.
struct OpenCampaign {
    HeadlessGame Game;
    std::optional<Campaign> Steps;

    OpenCampaign(const std::string& saveFolder, eng::DateTime today)
        : Game({.NeedsTutorials = true, .SaveFolder = saveFolder, .Date = today})
    {
        Game.WaitForFirstScenery();
        auto& tutorials = *Game.Context().UserData().Require<TutorialUserData>();
        for (const TutorialSettingId& tutorial :
            SettingsManager::Get<TutorialCmdSettingCollection>()->GetAllSettingIds())
            tutorials.SetTutorialFinished(tutorial); // whoever has won so much needs none
        tutorials.Save();
        Steps.emplace(Game.Context());
    }
};

/// "live 12"
std::optional<int> StagesToLive(const std::string& step)
{
    int stages = 0;
    std::istringstream words(step);
    std::string what;
    words >> what;
    if (what != "live")
        return {};
    if (!(words >> stages) || stages < 1)
        throw eng::Error(eng::ErrorKind::Argument, "how many stages shall he win? " + step);
    return stages;
}

/// The same life twice: the first one only tells how many days ago it has to begin, to end today.
std::string Live(const std::string& saveFolder, int stages, eng::DateTime today)
{
    constexpr uint32_t Seed = 1;
    const int days = Resident(Hand::Clumsy, Seed).LiveUntil(stages);
    HeadlessGame::Phone phone = OpenField::SlowPhone;
    phone.SaveFolder = saveFolder;
    phone.Date = today - eng::TimeSpan::ofDays(days + 1);
    Resident(Hand::Clumsy, Seed, phone).LiveUntil(stages);
    return "live " + std::to_string(stages) + ": that takes others " + std::to_string(days)
        + (days == 1 ? " day\n" : " days\n");
}

} // namespace

std::string PlayCampaign(
    const std::string& saveFolder, const std::vector<std::string>& steps, eng::DateTime today)
{
    eng::FolderClaim claim(saveFolder);
    if (!claim.take())
        throw eng::Error(eng::ErrorKind::InvalidState,
            "somebody plays in " + saveFolder + ": close that game first, or it saves over this");
    std::string text;
    std::optional<OpenCampaign> open;
    for (const std::string& step : steps) {
        if (const std::optional<int> stages = StagesToLive(step)) {
            open.reset(); // he has a game of his own
            text += Live(saveFolder, *stages, today);
            continue;
        }
        if (!open)
            open.emplace(saveFolder, today);
        text += open->Steps->Play(step);
    }
    if (!open)
        open.emplace(saveFolder, today);
    return text + open->Steps->Describe();
}

} // namespace Corvane
