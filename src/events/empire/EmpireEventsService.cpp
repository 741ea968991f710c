/*
 * Answers questions about the empire's events as a whole: which are active, where on the map a new
 * one may stand, and whether a revive can be had. It keeps no state of its own; each answer is
 * worked out from the eventery service, the purchase service and the common settings. The
 * condition below builds on the same list of active events to limit how many run at once.
 */
#include "events/empire/EmpireEventsService.h"

#include "core/ICrashService.h"
#include "engine/data/Random.h"
#include "events/IEventeryService.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "framework/ConditionCompare.h"
#include "framework/RegisterService.h"
#include "shop/IPurchaseService.h"

#include <numeric>

namespace Corvane {

namespace {

const RegisterService<EmpireEventsService> Registered;

/// How many places of the empire need help: `ActivateCondition` of those that wait for their turn.
class ConditionEmpireEventsCount final : public Condition {
    DESCRIBED(ConditionEmpireEventsCount, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Smaller;
    FIELD(int, m_Count) = 3;

    bool Holds(const IContext& context) const override
    {
        // Events past their end time can still be in the active list, so they are filtered out
        // here. With the default values, 2 running events let the condition hold (2 < 3), and 3
        // don't.
        const std::vector<EmpireEventBehaviour*> events
            = context.Service<EmpireEventsService>().GetActiveEmpireEvents();
        const auto running = std::ranges::count_if(
            events, [](const EmpireEventBehaviour* event) { return event->Now() < event->GetEndTime(); });
        return Compare(m_Compare, static_cast<int>(running), m_Count);
    }
};

} // namespace

std::vector<EmpireEventBehaviour*> EmpireEventsService::GetActiveEmpireEvents() const
{
    std::vector<EmpireEventBehaviour*> events;
    // Other kinds of events fail the cast and are left out. The pointers are borrowed: the
    // eventery service's list owns the events, so don't keep them.
    for (const auto& event : Service<IEventeryService>().GetActiveEvents())
        if (auto* empire = dynamic_cast<EmpireEventBehaviour*>(event.get()))
            events.push_back(empire);
    return events;
}

// --- the map

int EmpireEventsService::GetPointId(const EmpireEventSetting& event) const
{
    const std::vector<SimpleEventPointOfInterest>& points
        = Settings<EmpireEventsCommonSetting>().PointsOfInterest;
    const std::vector<EmpireEventBehaviour*> active = GetActiveEmpireEvents();
    const EventeryEventSettingId id(event);
    std::vector<int> free(points.size());
    std::iota(free.begin(), free.end(), 0);
    // Each event in the active list holds its point, even past its end time. One without room has
    // -1, which matches no index and takes nothing.
    std::erase_if(free, [&](int point) {
        return std::ranges::find(active, point, &EmpireEventBehaviour::GetPointId) != active.end();
    });

    const auto reservation = [&](int point) { return points[static_cast<size_t>(point)].ReservedFor; };
    // A point reserved for this very event comes before its wishes, provided that it is free.
    if (const auto own = std::ranges::find(free, id, reservation); own != free.end())
        return *own;
    // A point reserved for another event opens to all once that event is completed.
    std::erase_if(free, [&](int point) {
        return !reservation(point).IsEmpty() && !Service<IEventeryService>().IsCompleted(reservation(point));
    });

    // The same event looks at them in the same order each time, so that it tends to come back to its place.
    eng::Generator(static_cast<uint32_t>(std::hash<EventeryEventSettingId>()(id))).shuffle(free);
    const auto has = [](const std::vector<EmpireEventTag>& tags, EmpireEventTag tag) {
        return std::ranges::find(tags, tag) != tags.end();
    };
    const std::vector<EmpireEventTag>& wishes = event.m_PreferredTags;
    // Clouds must agree on both sides, wanted and there or neither, and at least one other tag
    // must be shared. An event that wishes for nothing but clouds, or for nothing at all, likes no
    // point and takes the first of the shuffled ones.
    const auto isLiked = [&](int point) {
        const std::vector<EmpireEventTag>& tags = points[static_cast<size_t>(point)].Tags;
        return has(tags, EmpireEventTag::Clouded) == has(wishes, EmpireEventTag::Clouded)
            && std::ranges::any_of(
                wishes, [&](EmpireEventTag tag) { return tag != EmpireEventTag::Clouded && has(tags, tag); });
    };
    if (const auto liked = std::ranges::find_if(free, isLiked); liked != free.end())
        return *liked;
    if (!free.empty())
        return free.front();
    // Running out of room is reported but not thrown, so callers must cope with -1.
    Service<ICrashService>().LogException(FailureOf("the empire's map has no place for " + id.ToString()));
    return -1;
}

// --- second chances

bool EmpireEventsService::IsReviveAvailable() const
{
    const ShopProductSettingsId& product = Settings<EmpireEventsCommonSetting>().m_ReviveShopProduct;
    // Checked before the purchase service is asked about the product.
    if (product.IsEmpty()) {
        eng::logError("Revive shop product is not set in EmpireEventsCommonSetting.");
        return false;
    }
    const auto& purchases = Service<IPurchaseService>();
    return purchases.IsOffered(product) && !purchases.GetNumberOfPriceTiers(product).IsSoldOut();
}

// Works on the same product that IsReviveAvailable asks about, and sets its price tier back to the
// first, 0.
void EmpireEventsService::ResetRevivePrice()
{
    Service<IPurchaseService>().SetProductPriceTier(
        Settings<EmpireEventsCommonSetting>().m_ReviveShopProduct, 0, eng::DateTime::max());
}

} // namespace Corvane
