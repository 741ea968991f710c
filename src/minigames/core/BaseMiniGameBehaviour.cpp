#include "minigames/core/BaseMiniGameBehaviour.h"

#include "ads/IAnalyticGameService.h"
#include "cards/BaseUnitSetting.h"
#include "cards/CardService.h"
#include "castle/wall/CastleCommonSetting.h"
#include "castle/wall/CastleSkinService.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/UnitInventory.h"
#include "minigames/core/LateTicketsData.h"
#include "offers/IVipSystemService.h"
#include "quests/system/QuestSystemService.h"
#include "shop/IPurchaseService.h"
#include "shop/PurchaseRequest.h"

namespace Corvane {

const MiniGameBaseSettings& BaseMiniGameBehaviour::BaseSettings() const
{
    return dynamic_cast<const MiniGameBaseSettings&>(*EventId());
}

void BaseMiniGameBehaviour::SetScreenOpenData()
{
    if (!BaseData().IsNewEvent())
        return;
    BaseData().SetScreenOpened();
    for (const auto& [ticket, replacement] : BaseSettings().GetLeftovers())
        UserData<LateTicketsData>().Forget(ticket);
    Save();
}

// --- tickets

int BaseMiniGameBehaviour::GetTickets() const
{
    return Service<IInventoryController>().GetItemsCountByID(BaseSettings().m_CurrencySettingId);
}

bool BaseMiniGameBehaviour::PayTickets(int count)
{
    const MiniGameBaseSettings& settings = BaseSettings();
    if (!Service<IInventoryController>().Consume(
            {{settings.m_CurrencySettingId, count}}, settings.m_InventorySource))
        return false;
    BaseData().AddTicketSpend(count);
    return true;
}

void BaseMiniGameBehaviour::Grant(const ItemList& rewards)
{
    Save();
    if (!rewards.empty())
        Service<IInventoryController>().ClaimReward(rewards, BaseSettings().m_InventorySource);
}

bool BaseMiniGameBehaviour::IsFreeTicketAvailable() const
{
    const auto& products = BaseSettings().m_MarketProducts;
    const ShopProductPriceTier* tier
        = products.empty() ? nullptr : Service<IPurchaseService>().CanBuyProduct(products.front()).Tier;
    return tier && !tier->NeedsItems()
        && (tier->PriceType() == PriceType::Free || IsAdsFreeItemAvailable(Context(), *tier));
}

// --- chests

bool BaseMiniGameBehaviour::IsVipOnly(size_t chest) const
{
    const std::vector<int>& vip = BaseSettings().m_VipRewards;
    return std::ranges::find(vip, static_cast<int>(chest)) != vip.end()
        && !BaseData().Chests().IsClaimed(chest) && !Service<IVipSystemService>().IsGoldActive();
}

bool BaseMiniGameBehaviour::IsEarned(size_t chest) const
{
    return BaseSettings().Chests().IsReached(chest, GetProgress()) && !IsVipOnly(chest);
}

ItemList BaseMiniGameBehaviour::GetChestRewards(size_t chest) const
{
    ItemList rewards = BaseSettings().m_WinCountRewards.at(chest).Rewards;
    if (BaseData().Chests().IsClaimed(chest)) // the castle may be from it
        return rewards;
    const auto& castles = Service<CastleSkinService>();
    for (InventoryItemCreateData& item : rewards)
        if (castles.IsOwned(castles.GetSkinOf(item.Sid)))
            item = Settings<CastleCommonSetting>().m_PrizeIfOwned;
    return rewards;
}

bool BaseMiniGameBehaviour::HasCastleToWin() const
{
    const auto& castles = Service<CastleSkinService>();
    return std::ranges::any_of(BaseSettings().m_WinCountRewards, [&](const RewardStep& step) {
        return std::ranges::any_of(step.Rewards, [&](const InventoryItemCreateData& item) {
            const CastleSkinSettingsId castle = castles.GetSkinOf(item.Sid);
            return !castle.IsEmpty() && !castles.IsOwned(castle);
        });
    });
}

std::optional<RewardInfo> BaseMiniGameBehaviour::ClaimBigReward(size_t chest)
{
    const ItemList rewards = GetChestRewards(chest);
    if (!BaseData().Chests().Claim(chest, IsEarned(chest)))
        return {};
    Save();
    const RewardInfo reward
        = Service<IInventoryController>().ClaimReward(rewards, BaseSettings().m_InventorySource);
    Changed.tell();
    return reward;
}

int BaseMiniGameBehaviour::GetClaimableQuestCount() const
{
    const QuestSystemVendorSettingId& vendor = BaseSettings().m_QuestSystemVendorSettingId;
    return vendor.IsEmpty() ? 0 : Service<QuestSystemService>().GetVendor(vendor).GetClaimableCount();
}

EventNews BaseMiniGameBehaviour::GetNews() const
{
    bool canTake = GetClaimableQuestCount() > 0 || IsFreeTicketAvailable();
    for (size_t i = 0; i < BaseSettings().m_WinCountRewards.size(); ++i)
        canTake |= CanClaimBigReward(i);
    return canTake ? EventNews::Waiting : BaseData().IsNewEvent() ? EventNews::New : EventNews::None;
}

std::string BaseMiniGameBehaviour::GetFact() const
{
    if (const int tickets = GetTickets(); tickets > 0)
        return BaseSettings().m_CurrencySettingId->GetItemName() + ": " + std::to_string(tickets);
    return IsFreeTicketAvailable() ? eng::translate("GAME_FREE_TRY") : "";
}

// --- for boards

std::vector<HeroCard> BaseMiniGameBehaviour::GetHeroCards() const
{
    const auto& cards = Service<CardService>();
    std::vector<HeroCard> heroes;
    for (const int card : cards.GetCompleteCardList(UnitCardType::Hero, CardService::Unlocked::Any)) {
        const UnitSettingId unit = cards.GetUnitSettingsID(card);
        const bool canRise = !unit->ReachedMaxLevel(cards.GetCard(card)->GetLevel());
        heroes.push_back({ItemSettingsID(unit.GetGuid()), cards.IsUnlocked(card) && canRise});
    }
    return heroes;
}

void BaseMiniGameBehaviour::OnEnded()
{
    const MiniGameBaseSettings& settings = BaseSettings();
    int reached = 0;
    for (size_t i = 0; i < settings.m_WinCountRewards.size(); ++i) {
        reached += settings.Chests().IsReached(i, GetProgress());
        ClaimBigReward(i); // what was won and not taken is the player's all the same
    }
    Service<IAnalyticGameService>().MinigameEnd(
        {settings.GetName(), BaseData().GetTicketSpend(), GetTickets(), GetProgress(),
            settings.m_WinCountRewards.empty() ? 0 : settings.m_WinCountRewards.back().Goal, reached});
}

} // namespace Corvane
