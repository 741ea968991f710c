#include "designer/CampaignPlay.h"

#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/wall/WallSkinService.h"
#include "engine/app/App.h"
#include "engine/app/Engine.h"
#include "game/Game.h"
#include "inventory/IInventoryController.h"
#include "settings/items/ItemSettingsCollection.h"
#include "ui/sceneries/ISceneryService.h"

#include <sstream>

namespace Corvane {

namespace {

constexpr double Frame = 0.02;

class Campaign {
public:
    explicit Campaign(IContext& context)
        : m_Castle(*context.Services().Require<CastleService>())
        , m_Inventory(*context.Services().Require<IInventoryController>())
        , m_Wall(*context.Services().Require<WallSkinService>())
        , m_Coins(context.Settings().Require<ItemSettingsCollection>()->CoinID)
    {
    }

    std::string Play(const std::string& step)
    {
        std::istringstream words(step);
        std::string what;
        int number = 0;
        float share = 100; // percent
        words >> what >> number >> share;
        const std::vector<StageSettingId>& stages = m_Castle.GetMainCastleId()->Stages;
        if (number < 1 || number > static_cast<int>(stages.size()))
            throw eng::Error(eng::ErrorKind::Argument, "there is no such stage: " + step);
        const StageSettingId& stage = stages[static_cast<size_t>(number - 1)];
        if (what == "win")
            return step + ": " + End(stage, StageDifficulty::Common, share / 100, 1);
        if (what == "hard")
            return step + ": " + End(stage, StageDifficulty::Epic, share / 100, 1);
        if (what == "lose")
            return step + ": " + End(stage, StageDifficulty::Common, 0, share / 100);
        if (what == "open")
            return step + ": " + Open(stage);
        throw eng::Error(eng::ErrorKind::Argument, "win, hard, lose or open, not " + step);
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
    std::string End(const StageSettingId& stage, StageDifficulty difficulty, float wall, float waves)
    {
        if (!m_Castle.IsStageUnlocked(stage, difficulty))
            return "it is locked\n";
        m_Castle.UpdateStageData(stage, wall, 60, difficulty);
        return DescribeItems(m_Castle.ClaimStageReward(stage, difficulty, waves).Rewards);
    }

    std::string Open(const StageSettingId& stage)
    {
        std::string text;
        for (const StageClearRewardType chest : AllChests)
            if (m_Castle.Rewards().GetStageClearRewardState(stage, chest) == StageClearRewardState::Unlocked)
                text += DescribeItems(m_Castle.Rewards().TakeStageReward(stage, chest).Rewards);
        return text.empty() ? "no chest waits\n" : text;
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
            const StageClearRewardState state = m_Castle.Rewards().GetStageClearRewardState(stage, chest);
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
    IInventoryController& m_Inventory;
    WallSkinService& m_Wall;
    ItemSettingsID m_Coins;
};

} // namespace

std::string PlayCampaign(eng::Engine& engine, const std::vector<std::string>& steps)
{
    IContext& game = eng::create("Game").add<Game>().GetContext();
    const auto& sceneries = *game.Services().Require<ISceneryService>();
    for (int frame = 0; !sceneries.IsTopSceneryReady(); ++frame) {
        if (frame > 3000)
            throw eng::Error(eng::ErrorKind::TimeOut, "the game doesn't start");
        engine.advance(Frame);
    }
    Campaign campaign(game);
    std::string text;
    for (const std::string& step : steps)
        text += campaign.Play(step);
    text += campaign.Describe();
    eng::App::current().quit();
    engine.advance(Frame); // saves
    return text;
}

} // namespace Corvane
