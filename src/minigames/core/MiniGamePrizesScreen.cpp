/*
 * Builds a row for each win reward of the running minigame and lets the player claim it. SetUp
 * makes a random id for each step, Describe puts it into the row, and StepOf turns a clicked row's
 * id back into the step index that the game's methods take. Refresh rebuilds the rows when the
 * page is shown and after a successful claim.
 */
#include "castle/wall/CastleSkinService.h"
#include "core/Lifecycle.h"
#include "engine/text/PlayerFormat.h"
#include "engine/text/Texts.h"
#include "minigames/core/MiniGamePageScreen.h"
#include "minigames/core/WonPrize.h"
#include "quests/screens/GoalListWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// All that the wins in a minigame earn, and how far it is to each. A castle comes first.
class MiniGamePrizesScreen final : public MiniGamePageScreen, public IInitializeWithContext {
    DESCRIBED(MiniGamePrizesScreen, MiniGamePageScreen)
    FIELD(eng::Handle<GoalListWidget>, m_Prizes);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget); // until the game is over
    FIELD(ScenerySettingId, m_VipScenery); // opened by a prize that waits for a pass
    std::vector<eng::Guid> m_Steps; // what their rows are told apart by

    void Initialize(IContext&) override
    {
        m_Prizes->ClaimClicked.add({this, &MiniGamePrizesScreen::OnClaim});
        m_Prizes->GoClicked.add({this, &MiniGamePrizesScreen::OnGo});
    }
    eng::Task<> SetUp(const MiniGameBaseSettings& game) override
    {
        m_Steps.clear();
        for (size_t i = 0; i < game.m_WinCountRewards.size(); ++i)
            m_Steps.push_back(eng::Guid::random());
        return eng::finished();
    }
    void OnShow(bool) override { Refresh(); } // a pass may have been bought above it

    void Refresh()
    {
        const BaseMiniGameBehaviour* game = Game();
        // Once the game is over the old rows stay as they are, until the base class closes the
        // page.
        if (!game)
            return;
        m_TimerWidget->SetEndTime(game->GetEndDateLocal());
        std::vector<GoalRow> rows;
        // Castles go to the front and others to the end, so with castles at steps 1 and 3 of four
        // the order is 3, 1, 0, 2. A row's position therefore says nothing about its step.
        for (size_t i = 0; i < m_Steps.size(); ++i)
            rows.insert(IsCastle(*game, i) ? rows.begin() : rows.end(), Describe(*game, i));
        m_Prizes->Show(rows);
    }
    bool IsCastle(const BaseMiniGameBehaviour& game, size_t step) const
    {
        // Only the first item of a step decides, so each step must hold at least one.
        return !Service<CastleSkinService>().GetSkinOf(game.GetChestRewards(step).front().Sid).IsEmpty();
    }
    GoalRow Describe(const BaseMiniGameBehaviour& game, size_t step) const
    {
        using State = GoalRow::State;
        const ItemList prizes = game.GetChestRewards(step);
        const InventoryItemCreateData& first = prizes.front();
        const int goal = game.BaseSettings().m_WinCountRewards[step].Goal;
        // Capped at the goal: 12 wins for a goal of 10 show as 10 of 10, and the progress stays at
        // 1.
        const int wins = std::min(game.GetProgress(), goal);
        GoalRow row;
        row.Id = m_Steps[step];
        row.Icon = first.Sid->ItemIcon();
        row.Hue = IsCastle(game, step) ? "gold" : "steel";
        row.Description = first.Sid->GetItemName();
        if (first.Count > 1)
            row.Description = eng::countForPlayer(first.Count) + " " + row.Description;
        if (IsCastle(game, step))
            row.Description = eng::formatForPlayer(eng::translate("GAME_MAIN_PRIZE"), row.Description);
        if (game.IsVipOnly(step))
            row.Description += " (" + eng::translate("GAME_PASS_ONLY") + ")";
        row.Count = {wins, goal};
        row.Progress = static_cast<float>(wins) / static_cast<float>(goal);
        // The first item is already the row's icon and description. A step with a single item
        // gives an empty list here.
        row.Rewards = {prizes.begin() + 1, prizes.end()};
        row.Status = game.CanClaimBigReward(step)      ? State::Ready
            : game.BaseData().Chests().IsClaimed(step) ? State::Finished
                                                       : State::Open;
        // As wins is capped, equality means that the goal is reached. This holds for ready and
        // claimed rows too; Status tells them apart.
        row.HasWay = wins == goal; // it waits for a pass
        return row;
    }

    size_t StepOf(const GoalRowWidget& row) const
    {
        // An id that isn't in m_Steps would give m_Steps.size(), one past the last step.
        return static_cast<size_t>(std::ranges::find(m_Steps, row.Id()) - m_Steps.begin());
    }
    void OnClaim(GoalRowWidget& row)
    {
        // The game is looked up again, as it may have ended since the rows were built. If nothing
        // was claimed, they stay unchanged.
        if (Game() && TakePrize(Context(), *Game(), StepOf(row)))
            Refresh();
    }
    void OnGo(GoalRowWidget&) { Service<ISceneryService>().Show(m_VipScenery); }
};

} // namespace Corvane
