/*
 * Finds the running minigames among the active events and exchanges tickets that finished ones
 * have left. OnDelivered and OnItemChanged note tickets in LateTicketsData that must not count as
 * leftovers. FindLeftovers subtracts these from the inventory, and ConvertLeftovers consumes the
 * rest and gives the replacements. Running games are looked up anew on each call, so no list of
 * them can go stale.
 */
#include "minigames/core/MiniGamesService.h"

#include "events/IEventeryService.h"
#include "events/eventery/EventData.h"
#include "framework/RegisterService.h"
#include "minigames/core/LateTicketsData.h"
#include "settings/CheckedClass.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductSettings.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/TimeService.h"

namespace Corvane {

namespace {

const NeededMembers<MiniGameBaseSettings> Needed{
    "m_EventScenery", "m_DescriptionTermId", "m_CurrencySettingId", "m_QuestSystemVendorSettingId"};
const CheckedClass<MiniGameBaseSettings> Checked([](const MiniGameBaseSettings& game) {
    Mistakes mistakes;
    if (game.m_WinCountRewards.empty() || game.m_WinCountRewards.size() > 32)
        mistakes.emplace_back("needs 1 to 32 rewards for wins");
    // Neighbours are compared, and equal goals count as a mistake too: 5, 10, 10 yields one.
    for (size_t i = 1; i < game.m_WinCountRewards.size(); ++i)
        if (game.m_WinCountRewards[i].Goal <= game.m_WinCountRewards[i - 1].Goal)
            mistakes.emplace_back("has rewards for wins that don't rise");
    return mistakes;
});

// Matches an item against all leftovers of a game's settings, whether or not that game runs.
// Events that aren't minigames take nothing. The test for an empty id matters because a leftover's
// own item may be empty and would match it.
bool Takes(const EventeryEventSetting& event, const ItemSettingsID& ticket)
{
    const auto* game = dynamic_cast<const MiniGameBaseSettings*>(&event);
    if (!game || ticket.IsEmpty())
        return false;
    const std::vector<MiniGameBaseSettings::Leftover> leftovers = game->GetLeftovers();
    return std::ranges::find(leftovers, ticket, &MiniGameBaseSettings::Leftover::Item) != leftovers.end();
}

} // namespace

void MiniGamesService::OnStart(IContext&)
{
    Service<IPurchaseService>().Delivered.add({this, &MiniGamesService::OnDelivered});
    Messages::Subscribe(InventoryMessages::ITEM_CHANGE, {this, &MiniGamesService::OnItemChanged});
}

std::vector<BaseMiniGameBehaviour*> MiniGamesService::GetRunning() const
{
    std::vector<BaseMiniGameBehaviour*> games;
    // Active events of other kinds drop out at the cast. The pointers are borrowed from the event
    // list and give no ownership.
    for (const auto& event : Service<IEventeryService>().GetActiveEvents())
        if (auto* game = dynamic_cast<BaseMiniGameBehaviour*>(event.get()))
            games.push_back(game);
    return games;
}

BaseMiniGameBehaviour* MiniGamesService::GetRunning(bool isHoliday) const
{
    // If several games of the wanted kind run, the first in the order of active events is taken.
    for (BaseMiniGameBehaviour* game : GetRunning())
        if (game->BaseSettings().m_HolidayEvent == isHoliday)
            return game;
    return nullptr;
}

eng::Task<> MiniGamesService::Open(EventeryEventSettingId event) const
{
    // An event that has ended by now opens nothing, so callers may pass one they have kept for a
    // while.
    if (Service<IEventeryService>().IsRunning(event))
        co_await Service<ISceneryService>().Show(event->m_EventScenery, {EventData(event)}).WaitForShow();
}

std::vector<BaseMiniGameBehaviour*> MiniGamesService::GetRunningWith(const ItemSettingsID& ticket) const
{
    std::vector<BaseMiniGameBehaviour*> games = GetRunning();
    std::erase_if(
        games, [&](const BaseMiniGameBehaviour* game) { return !Takes(game->BaseSettings(), ticket); });
    return games;
}

/// Tickets of a run that the player has never looked at are those of an earlier one.
bool MiniGamesService::IsPlayed(const MiniGameBaseSettings& settings) const
{
    const auto* game = Find<BaseMiniGameBehaviour>(settings);
    return game && !game->BaseData().IsNewEvent();
}

std::vector<MiniGameConversion> MiniGamesService::FindLeftovers() const
{
    std::vector<MiniGameConversion> leftovers;
    if (UserData<EventeryUserData>().HasUnknownRun(Service<ITimeService>().UtcNow()))
        return leftovers; // it may be a game that takes the same tickets
    const auto& events = Settings<EventeryEventSettingCollection>();
    std::vector<ItemSettingsID> seen; // several games may share their tickets
    // Tickets of games being played are entered as seen beforehand. The loop below then leaves
    // them alone, even if a finished game takes the same ones.
    for (const BaseMiniGameBehaviour* game : GetRunning())
        if (IsPlayed(game->BaseSettings()))
            for (const auto& [item, replacement] : game->BaseSettings().GetLeftovers())
                seen.push_back(item);
    for (size_t i = 0; i < events.GetChildCount(); ++i) {
        const auto* game = dynamic_cast<const MiniGameBaseSettings*>(&events[i]);
        // A running game that the player hasn't looked at yet passes this test, so tickets from
        // its earlier run are still found.
        if (!game || IsPlayed(*game))
            continue;
        for (const auto& [item, perPiece] : game->GetLeftovers()) {
            // With 12 held and 5 noted as late, 7 are left over. If no more are held than noted,
            // the result is below 1 and the item is skipped.
            const int count = item.IsEmpty() ? 0
                                             : Service<IInventoryController>().GetItemsCountByID(item)
                    - UserData<LateTicketsData>().GetCount(item);
            if (count < 1 || std::ranges::find(seen, item) != seen.end())
                continue;
            // The first event in settings order that has leftovers of this item decides its
            // replacement; later ones skip it, so no item is converted twice.
            seen.push_back(item);
            MiniGameConversion& leftover = leftovers.emplace_back();
            leftover.Event = *game;
            leftover.Leftover = {item, count};
            // The replacement is set per piece: 7 left over at 20 each give 140.
            leftover.Replacement = {perPiece.Sid, perPiece.Count * count};
        }
    }
    return leftovers;
}

/// What was paid for and comes when its game is over.
void MiniGamesService::OnDelivered(const ShopProductSettingsId& product)
{
    const auto& events = Settings<EventeryEventSettingCollection>();
    for (const InventoryItemCreateData& item : product->GetRewards()) {
        bool isTicket = false;
        // The settings of all events are searched, not just the active ones, since the ticket's
        // game may have ended.
        for (size_t i = 0; i < events.GetChildCount(); ++i)
            isTicket |= Takes(events[i], item.Sid);
        // If a game that takes the ticket runs, the note is left to OnItemChanged, which has its
        // own conditions.
        if (isTicket && GetRunningWith(item.Sid).empty())
            UserData<LateTicketsData>().Add(item);
    }
}

/// For a game that is on, whoever gives them: who hasn't opened it yet, and who has no server's time.
void MiniGamesService::OnItemChanged(const ItemPointer& item, ItemChangeStatus status, int change)
{
    // Only gains are noted; spending tickets doesn't lower the noted count here.
    if (status != ItemChangeStatus::IncreasedCount && status != ItemChangeStatus::NewItem)
        return;
    const ItemSettingsID ticket = item->GetSettingsID();
    const std::vector<BaseMiniGameBehaviour*> games = GetRunningWith(ticket);
    // For an empty list all_of is true. The test for games below is therefore needed, or each
    // gained item that no running game takes would be noted.
    const bool isUnseen = std::ranges::all_of(
        games, [](const BaseMiniGameBehaviour* game) { return game->BaseData().IsNewEvent(); });
    // With server time, one game among them that the player has seen is enough to leave the gain
    // unnoted. Without it, the gain is noted in either case.
    if (!games.empty() && (isUnseen || !Service<TimeService>().HasServerTime()))
        UserData<LateTicketsData>().Add({ticket, change});
}

std::vector<MiniGameConversion> MiniGamesService::ConvertLeftovers() const
{
    auto& inventory = Service<IInventoryController>();
    // All leftovers are found before the first is consumed, so the counts come from an inventory
    // that this conversion hasn't changed yet.
    std::vector<MiniGameConversion> conversions = FindLeftovers();
    for (const MiniGameConversion& conversion : conversions) {
        const InventorySource& source = conversion.Event->m_InventorySource;
        // The replacement is given only if the leftovers could be consumed. Those without a
        // replacement are consumed all the same.
        if (inventory.Consume({conversion.Leftover}, source) && !conversion.Replacement.Sid.IsEmpty())
            inventory.ClaimReward({conversion.Replacement}, source);
    }
    std::erase_if(conversions, [](const MiniGameConversion& conversion) {
        return conversion.Replacement.Sid.IsEmpty(); // points: they were worth something in the game only
    });
    return conversions;
}

namespace {

const RegisterService<MiniGamesService> Registered;

} // namespace

} // namespace Corvane
