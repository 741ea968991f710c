#include "offers/OfferEntry.h"

#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

OfferEntry EntryOf(IContext& context, const SpecialOfferData& offer)
{
    auto& special = context.Service<SpecialOfferService>();
    const SpecialOfferSettingID id = offer.SpecialOffer();
    bool isFree = false;
    for (size_t i = 0; i < offer.GetProducts().size(); ++i)
        isFree |= offer.CanBuyProduct(i) && offer.GetProducts()[i]->IsFree();
    const ShopProductSettingsId next = offer.GetCurrentProduct();
    return {
        .Id = id,
        .Name = (id->MiniWidgetName.HasValidTermId() ? id->MiniWidgetName : id->OfferName).GetTranslation(),
        .Icon = id->GetMiniIcon(),
        .Picture = id->GetPicture(),
        .Tile = id->m_ShopWidget,
        .Price = isFree || next.IsEmpty() ? IPurchaseService::PriceLabel()
                                          : context.Service<IPurchaseService>().GetPriceLabel(next),
        .End = offer.End(),
        .EndsWithGame = !offer.IsTimed(),
        .IsNew = offer.HasNotification(),
        .IsFree = isFree,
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
    for (const UniqueOffersTypeSettingId& id : spending.GetRunningOffers())
        if (const UniqueOfferData& data = *spending.GetOfferData(id); !id->IsAllClaimed(data))
            entries.push_back({
                .Name = id->m_Title.GetTranslation(),
                .Icon = id->m_Icon,
                .Picture = id->m_Icon,
                .End = id->GetEndTime(data),
                .IsNew = spending.HasNotification(id),
                .IsFree = spending.HasNotification(id),
                .IsInShop = true,
                .Open = [&spending, id] { return spending.DisplayAnnouncement(id); },
            });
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
