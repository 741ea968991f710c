#include "minigames/dice/MiniGameDiceBehaviour.h"

#include "abilities/loot/RollTableService.h"
#include "inventory/IInventoryController.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

std::unique_ptr<BaseEventeryEventBehaviour> MiniGameDiceSettings::CreateEventBehaviour() const
{
    return std::make_unique<MiniGameDiceBehaviour>();
}

void MiniGameDiceBehaviour::OnStart(Run run)
{
    if (run != Run::New)
        return;
    for (const ShopProductSettingsId& product : Setting().m_MarketShopProductIds)
        Service<IPurchaseService>().RemoveProductTierResetTime(product); // what an earlier feast has sold out
    if (const int old = GetProgress(); old > 0) // its points would open the new chests
        Service<IInventoryController>().Consume({{Setting().m_ScoreCurrencySettingId, old}});
}

std::optional<DiceBoard::Throw> MiniGameDiceBehaviour::TryThrow()
{
    DiceBoard& board = GetBoard();
    const int bet = board.GetBet();
    if (board.GetBonus() || !PayTickets(bet))
        return {};
    DiceBoard::Throw thrown = board.ThrowDice(eng::sharedRandom());
    if (!thrown.Gift.IsEmpty()) {
        thrown.Rewards = Service<RollTableService>().GetItems(thrown.Gift);
        for (InventoryItemCreateData& reward : thrown.Rewards)
            reward.Count *= bet;
    }
    Grant(thrown.Rewards);
    if (!board.GetBonus()) // its prizes are those of the bet that was paid
        board.LowerBet(GetTickets());
    return thrown;
}

std::optional<DiceBoard::BonusSpin> MiniGameDiceBehaviour::TrySpinBonus()
{
    DiceBoard& board = GetBoard();
    if (!board.GetBonus())
        return {};
    DiceBoard::BonusSpin spin = board.SpinBonus(eng::sharedRandom());
    Grant({spin.Reward});
    board.LowerBet(GetTickets());
    return spin;
}

void MiniGameDiceBehaviour::OnEnded()
{
    TrySpinBonus(); // its throw is paid
    BaseMiniGameBehaviour::OnEnded();
}

void MiniGameDiceBehaviour::ChangeBet()
{
    if (GetBoard().GetBonus())
        return;
    GetBoard().ChangeBet();
    Save();
}

int MiniGameDiceBehaviour::GetProgress() const
{
    return Service<IInventoryController>().GetItemsCountByID(Setting().m_ScoreCurrencySettingId);
}

} // namespace Corvane
