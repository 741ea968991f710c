#include "offers/special/SpecialOfferUserData.h"

#include "framework/ITimeCondition.h"
#include "userdata/KnownRecords.h"

#include <algorithm>

namespace Corvane {

SpecialOfferData::SpecialOfferData(
    eng::DateTime start, eng::DateTime end, const SpecialOfferSettingID& offer, int segment)
    : m_Start(start)
    , m_End(end)
    , m_SpecialOffer(offer)
    , m_Type(offer->Type)
    , m_Segment{segment}
{
}

bool SpecialOfferData::Prolong(eng::DateTime now, const IContext& context)
{
    const auto* time = dynamic_cast<const ITimeCondition*>(m_SpecialOffer->TimeCondition.get());
    if (!time || !IsTimed())
        return false;
    const ITimeCondition::Window window = time->GetWindow(now, context);
    const bool isLonger = window.Prolongs(m_Start, m_End);
    if (isLonger)
        m_End = window.End;
    return isLonger;
}

bool SpecialOfferData::MendSegment(IContext& context)
{
    if (m_Segment.Index < std::ssize(m_SpecialOffer->SegmentedProducts))
        return false;
    m_Segment.Index = m_SpecialOffer->GetSegmentIndex(context);
    return true;
}

bool SpecialOfferData::CanBuyProduct(size_t index) const
{
    switch (m_SpecialOffer->BuyProductFlow) {
    case OfferProductsBuyFlow::BuyRepeatedly:
        return true;
    case OfferProductsBuyFlow::BuyAsChain:
        return !IsProductBought(index) && (index == 0 || IsProductBought(index - 1));
    case OfferProductsBuyFlow::BuyJustOne:
    case OfferProductsBuyFlow::BuyAllAny:
        return !IsProductBought(index);
    }
    return false;
}

std::vector<ShopProductSettingsId> SpecialOfferData::TakeFreeRest()
{
    if (m_SpecialOffer->BuyProductFlow != OfferProductsBuyFlow::BuyAsChain)
        return {};
    const std::vector<ShopProductSettingsId>& products = GetProducts();
    size_t next = 0;
    bool hasPaid = false;
    for (; next < products.size() && IsProductBought(next); ++next)
        hasPaid |= !products[next]->IsFree();
    std::vector<ShopProductSettingsId> rest;
    for (; hasPaid && next < products.size() && products[next]->IsFree(); ++next) {
        MarkProductBought(next);
        rest.push_back(products[next]);
    }
    return rest;
}

bool SpecialOfferData::IsOver() const
{
    const OfferProductsBuyFlow flow = m_SpecialOffer->BuyProductFlow;
    return flow != OfferProductsBuyFlow::BuyRepeatedly
        && (flow == OfferProductsBuyFlow::BuyJustOne ? m_BoughtProducts != 0 : GetCurrentProduct().IsEmpty());
}

ShopProductSettingsId SpecialOfferData::GetCurrentProduct() const
{
    const std::vector<ShopProductSettingsId>& products = GetProducts();
    for (size_t i = 0; i < products.size(); ++i)
        if (CanBuyProduct(i))
            return products[i];
    return {};
}

// --- the saved module

std::vector<SpecialOfferData> SpecialOfferUserData::GetKnownOffers() const
{
    std::vector<SpecialOfferData> offers = m_TimedOffers;
    std::ranges::copy(SessionOffers, std::back_inserter(offers));
    std::erase_if(offers, [](const SpecialOfferData& offer) { return !offer.IsKnown(); });
    return offers;
}

SpecialOfferData* SpecialOfferUserData::GetOffer(const SpecialOfferSettingID& offer)
{
    for (auto* offers : {&m_TimedOffers, &SessionOffers})
        if (const auto found = std::ranges::find(*offers, offer, &SpecialOfferData::SpecialOffer);
            found != offers->end())
            return &*found;
    return nullptr;
}

void SpecialOfferUserData::AddSpecialOffer(SpecialOfferData offer)
{
    RemoveOffer(offer.SpecialOffer());
    (offer.IsTimed() ? m_TimedOffers : SessionOffers).push_back(std::move(offer));
    MarkAsDirty();
}

void SpecialOfferUserData::RemoveOffer(const SpecialOfferSettingID& offer)
{
    for (auto* offers : {&m_TimedOffers, &SessionOffers})
        std::erase_if(
            *offers, [&](const SpecialOfferData& running) { return running.SpecialOffer() == offer; });
    MarkAsDirty();
}

void SpecialOfferUserData::SetLastSeenTime(const SpecialOfferSettingID& offer, eng::DateTime utc)
{
    ChangeRecordOf(m_SeenOffers, &OfferSeenData::Id, offer).Utc = utc;
    MarkAsDirty();
}

eng::DateTime SpecialOfferUserData::GetLastSeenTime(const SpecialOfferSettingID& offer) const
{
    return RecordOf(m_SeenOffers, &OfferSeenData::Id, offer).Utc;
}

eng::DateTime SpecialOfferUserData::GetTimeSeenByCount(int count) const
{
    std::vector<eng::DateTime> times;
    std::ranges::transform(m_SeenOffers, std::back_inserter(times), &OfferSeenData::Utc);
    std::ranges::sort(times, std::greater());
    const auto index = static_cast<size_t>(std::max(count, 1)) - 1;
    return index < times.size() ? times[index] : eng::DateTime::min();
}

void SpecialOfferUserData::SetOfferUnavailablePeriod(const SpecialOfferSettingID& offer, eng::DateTime utcEnd)
{
    ChangeRecordOf(m_UnavailableOffers, &OfferUnavailablePeriodData::Id, offer).UtcEnd = utcEnd;
    MarkAsDirty();
}

bool SpecialOfferUserData::IsOfferUnavailable(
    const SpecialOfferSettingID& offer, eng::DateTime utcNow, eng::DateTime latest) const
{
    return !RecordOf(m_UnavailableOffers, &OfferUnavailablePeriodData::Id, offer)
                .UtcEnd.IsOver(utcNow, latest);
}

} // namespace Corvane
