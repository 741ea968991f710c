#include "offers/OfferEntry.h"

#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

/// What a tile sells: a gift before anything that has to be paid.
ShopProductSettingsId ProductOf(const SpecialOfferData& offer)
{
    const std::vector<ShopProductSettingsId>& products = offer.GetProducts();
    for (size_t i = 0; i < products.size(); ++i)
        if (offer.CanBuyProduct(i) && products[i]->IsFree())
            return products[i];
    return offer.GetCurrentProduct();
}

/// The same: what begins it, while there is time for that.
ShopProductSettingsId ProductOf(
    const UniqueOffersTypeSetting& offer, const UniqueOfferData& data, eng::DateTime now)
{
    const bool begins = !offer.GetFirstRewards().empty() && offer.GetEndTime(data) > now;
    return begins ? offer.GetWantedProduct(data) : ShopProductSettingsId();
}

/// All that comes of buying it: some goods come at once, others on the next days.
ItemList AllRewards(const UniqueOffersTypeSetting& offer, const UniqueOfferData& data)
{
    ItemList goods = offer.GetFirstRewards();
    for (size_t step = 0; step < offer.GetStepCount(data); ++step)
        if (offer.GetStepProduct(data, step)->IsFree())
            std::ranges::copy(offer.GetStepRewards(data, step), std::back_inserter(goods));
    MergeStackableItems(goods);
    return goods;
}

/// What other purchases, or time, bring next.
ItemList NextRewards(const UniqueOffersTypeSetting& offer, const UniqueOfferData& data)
{
    for (size_t step = 0; step < offer.GetStepCount(data); ++step)
        if (!data.m_Claimed.IsClaimed(step))
            return offer.GetStepRewards(data, step);
    return {};
}

OfferEntry EntryOf(IContext& context, const SpecialOfferData& offer)
{
    auto& special = context.Service<SpecialOfferService>();
    const SpecialOfferSettingID id = offer.SpecialOffer();
    const ShopProductSettingsId product = ProductOf(offer);
    return {
        .Id = id,
        .Name = (id->MiniWidgetName.HasValidTermId() ? id->MiniWidgetName : id->OfferName).GetTranslation(),
        .Icon = offer.GetMiniIcon(),
        .Picture = offer.GetPicture(),
        .Tile = id->m_ShopWidget,
        .SmallTile = id->m_MiniWidget,
        .Product = product,
        .Goods = product.IsEmpty() ? ItemList() : product->GetRewards(),
        .End = offer.End(),
        .EndsWithGame = !offer.IsTimed(),
        .IsNew = offer.HasNotification(),
        .IsOnMainScreen = id->ShowMiniWidget,
        .IsInShop = id->ShowInShop,
        .Priority = id->MiniWidgetPriority,
        .Open = [&special, id] { return special.ShowOffer(id); },
    };
}

} // namespace

std::vector<OfferEntry> GetOfferEntries(IContext& context)
{
    std::vector<OfferEntry> entries;
    auto& special = context.Service<SpecialOfferService>();
    for (const SpecialOfferData& offer : special.GetRunningOffers())
        entries.push_back(EntryOf(context, offer));
    auto& spending = context.Service<SpendingRewardsService>();
    const eng::DateTime now = context.Service<ITimeService>().Now();
    for (const UniqueOffersTypeSettingId& id : spending.GetRunningOffers()) {
        const UniqueOfferData& data = *spending.GetOfferData(id);
        if (id->IsAllClaimed(data) || id->CheckEnd(data, now)) // some are only removed by the next start
            continue;
        const ShopProductSettingsId product = ProductOf(*id, data, now);
        entries.push_back({
            .Spending = id,
            .Name = id->m_Title.GetTranslation(),
            .Icon = id->m_Icon,
            .Picture = id->m_Icon,
            .Tile = id->m_OfferWidget,
            .Product = product,
            .Goods = product.IsEmpty() ? NextRewards(*id, data) : AllRewards(*id, data),
            .End = id->GetEndTime(data),
            .IsNew = spending.HasNotification(id),
            .IsInShop = true,
            .Open = [&spending, id] { return spending.DisplayAnnouncement(id); },
        });
    }
    std::ranges::sort(entries, {},
        [](const OfferEntry& entry) { return std::tuple(entry.End, std::string_view(entry.Name)); });
    return entries;
}

std::optional<OfferEntry> FindFirstEntry(
    IContext& context, const std::vector<SpecialOfferSettingID>& offers, eng::TimeSpan sinceStart)
{
    const eng::DateTime now = context.Service<ITimeService>().Now();
    for (const SpecialOfferSettingID& offer : offers)
        if (const auto running = context.Service<SpecialOfferService>().FindRunningOffer(offer);
            running && now - running->Start() < sinceStart)
            return EntryOf(context, *running);
    return {};
}

} // namespace Corvane
