#include "offers/OfferEntry.h"

#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"

namespace Corvane {

std::vector<OfferEntry> GetOfferEntries(IContext& context)
{
    std::vector<OfferEntry> entries;
    auto& special = context.Service<SpecialOfferService>();
    for (const SpecialOfferData& offer : special.GetRunningOffers()) {
        const SpecialOfferSettingID id = offer.SpecialOffer();
        entries.push_back({id->OfferName.GetTranslation(), id->GetMiniIcon(), offer.End(),
            offer.HasNotification(), id->ShowMiniWidget, id->ShowInShop, id->MiniWidgetPriority,
            [&special, id] { return special.ShowOffer(id); }});
    }
    auto& spending = context.Service<SpendingRewardsService>();
    for (const UniqueOffersTypeSettingId& id : spending.GetRunningOffers())
        entries.push_back({id->m_Title.GetTranslation(), id->m_Icon,
            id->GetEndTime(*spending.GetOfferData(id)), spending.HasNotification(id), false, true, 0,
            [&spending, id] { return spending.DisplayAnnouncement(id); }});
    std::ranges::sort(entries, {},
        [](const OfferEntry& entry) { return std::tuple(entry.End, std::string_view(entry.Name)); });
    return entries;
}

} // namespace Corvane
