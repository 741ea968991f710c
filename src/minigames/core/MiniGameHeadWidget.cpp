#include "minigames/core/MiniGameHeadWidget.h"

#include "castle/wall/CastleSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/render/Palette.h"
#include "engine/text/PlayerFormat.h"
#include "events/IEventeryService.h"
#include "events/eventery/EventData.h"
#include "minigames/core/RewardSlot.h"
#include "minigames/core/WonPrize.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/tooltips/Tooltip.h"

namespace Corvane {

void MiniGameChestWidget::Show(const BaseMiniGameBehaviour& game, size_t index)
{
    m_Index = index;
    const RewardStep& step = game.BaseSettings().m_WinCountRewards[index];
    ShowReward(*m_Chest, game.GetChestRewards(index).front());
    m_Goal->SetText(eng::countForPlayer(step.Goal));
    m_Ready->setActive(game.CanClaimBigReward(index));
    m_Claimed->setActive(game.BaseData().Chests().IsClaimed(index));
    m_VipOnly->setActive(game.IsVipOnly(index));
}

void MiniGameHeadWidget::Initialize(IContext&)
{
    m_MarketButton->SetListener({this, &MiniGameHeadWidget::OpenMarket});
    m_PrizesButton->SetListener({this, &MiniGameHeadWidget::OpenPrizes});
    for (const auto& chest : m_BigRewardSlotWidgets)
        chest->Clicked.add({this, &MiniGameHeadWidget::Claim});
}

BaseMiniGameBehaviour* MiniGameHeadWidget::Game() const
{
    return Service<IEventeryService>().GetBehaviour<BaseMiniGameBehaviour>(m_Event);
}

void MiniGameHeadWidget::SetGame(const EventeryEventSettingId& event)
{
    m_Event = event;
    const BaseMiniGameBehaviour* game = Game();
    if (!game)
        return;
    m_GameNameText->SetText(game->BaseSettings().m_EventName.GetTranslation());
    m_TimerWidget->SetEndTime(game->GetEndDateLocal());
    for (const auto& icon : {m_TicketIcon, m_PriceIcon})
        if (icon)
            eng::detach(LoadSprite(icon, game->BaseSettings().m_CurrencySettingId->ItemIcon()));
    UpdateProgress();
}

/// A price that can't be paid is red.
void MiniGameHeadWidget::ShowTickets(int tickets)
{
    m_TicketCount->SetText(std::to_string(tickets));
    if (m_PriceText)
        m_PriceText->SetText(
            std::to_string(m_Price), eng::paletteColour(tickets < m_Price ? "coral-light" : "cream-light"));
}

/// Where there are more than the bar has room for, it moves on with the player.
size_t MiniGameHeadWidget::FirstChest(const BaseMiniGameBehaviour& game) const
{
    const size_t all = game.BaseSettings().m_WinCountRewards.size();
    size_t first = 0;
    while (first + m_BigRewardSlotWidgets.size() < all
        && (game.BaseData().Chests().IsClaimed(first) || game.IsVipOnly(first)))
        ++first;
    return first;
}

void MiniGameHeadWidget::UpdateProgress()
{
    const BaseMiniGameBehaviour* game = Game();
    if (!game)
        return;
    const RewardSteps& chests = game->BaseSettings().m_WinCountRewards;
    ShowTickets(game->GetTickets());
    m_MarketNotifyGroup->setActive(game->IsFreeTicketAvailable());
    m_CurrencyCount->SetText(eng::countForPlayer(game->GetProgress()));
    const size_t first = FirstChest(*game), shown = std::min(m_BigRewardSlotWidgets.size(), chests.size());
    const float reached
        = game->BaseSettings().Chests().Fill(game->GetProgress()) * static_cast<float>(chests.size());
    m_ProgressBar->SetProgress(
        std::clamp((reached - static_cast<float>(first)) / static_cast<float>(shown), 0.f, 1.f));
    for (size_t i = 0; i < m_BigRewardSlotWidgets.size(); ++i) {
        MiniGameChestWidget& chest = *m_BigRewardSlotWidgets[i];
        chest.object().setActive(i < shown);
        if (i >= shown)
            continue;
        const eng::Vec2 place((static_cast<float>(i) + 1) / static_cast<float>(shown), 0.5f);
        eng::Rectangle::require(chest.object()).setAnchors(place, place); // where the bar reaches it
        chest.Show(*game, first + i);
    }
}

void MiniGameHeadWidget::Claim(size_t index)
{
    BaseMiniGameBehaviour* game = Game();
    if (!game)
        return;
    if (game->IsVipOnly(index) && game->BaseSettings().Chests().IsReached(index, game->GetProgress())) {
        Service<ISceneryService>().Show(m_VipScenery);
        return;
    }
    if (TakePrize(Context(), *game, index))
        return UpdateProgress();
    // Then players want to know what it will bring.
    const InventoryItemCreateData prize = game->GetChestRewards(index).front();
    const auto& castles = Service<CastleSkinService>();
    if (const CastleSkinSettingsId castle = castles.GetSkinOf(prize.Sid); !castle.IsEmpty())
        return eng::detach(castles.ShowCastleSkin(castle, true));
    TooltipScreenSceneryData told;
    told.Item = prize;
    if (game->IsVipOnly(index))
        told.Text = m_VipText.GetTranslation();
    told.Anchor = &eng::Rectangle::require(m_BigRewardSlotWidgets[index - FirstChest(*game)]->object());
    ShowTooltip(Context(), std::move(told));
}

void MiniGameHeadWidget::OpenPrizes()
{
    Service<ISceneryService>().Show(m_PrizesScenery, {EventData(m_Event)});
}

void MiniGameHeadWidget::OpenMarket()
{
    Service<ISceneryService>().Show(m_MarketScenery, {EventData(m_Event)});
}

} // namespace Corvane
