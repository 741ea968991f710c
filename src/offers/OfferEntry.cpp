#include "offers/OfferEntry.h"

#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"

namespace Corvane {

namespace {

OfferEntry EntryOf(SpecialOfferService& special, const SpecialOfferData& offer)
{
    const SpecialOfferSettingID id = offer.SpecialOffer();
    bool isFree = false;
    for (size_t i = 0; i < offer.GetProducts().size(); ++i) {
        const ShopProductPriceTier* price = offer.GetProducts()[i]->GetPriceTier(0);
        isFree |= price && offer.CanBuyProduct(i) && price->PriceType() == PriceType::Free;
    }
    return {
        .Name = id->OfferName.GetTranslation(),
        .Icon = id->GetMiniIcon(),
        .Picture = id->Icon,
        .End = offer.End(),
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
        entries.push_back(EntryOf(special, offer));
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

std::optional<OfferEntry> FindFirstEntry(IContext& context, const std::vector<SpecialOfferSettingID>& offers)
{
    auto& special = context.Service<SpecialOfferService>();
    for (const SpecialOfferSettingID& offer : offers)
        if (const std::optional<SpecialOfferData> running = special.FindRunningOffer(offer))
            return EntryOf(special, *running);
    return {};
}

} // namespace Corvane
