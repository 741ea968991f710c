#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"
#include "inventory/InventoryItemCreateData.h"
#include "offers/spending/UniqueOffersTypeSetting.h"
#include "shop/ShopIds.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Corvane {

class IContext;

/// One of all things that are on offer now, whatever their kind.
struct OfferEntry {
    SpecialOfferSettingID Id{}; // empty: it is a spending offer
    UniqueOffersTypeSettingId Spending{}; // empty: it is a special offer
    std::string Name;
    eng::AssetAddress Icon, Picture; // small and large
    eng::AssetAddress Tile{}, SmallTile{}; // its own, the small one for the main screen; mostly none
    ShopProductSettingsId Product{}; // that can be had of it next; empty: it has a page for that
    ItemList Goods{}; // that it brings next
    eng::DateTime End; // local; the largest: none
    bool EndsWithGame = false;
    bool IsNew = false; // or something of it is to be claimed
    bool IsOnMainScreen = false, IsInShop = false;
    int Priority = 0; // on the main screen
    std::function<eng::Task<>()> Open; // ends when the player has left it
};

/// The next to end stands first.
std::vector<OfferEntry> GetOfferEntries(IContext& context);
/// Of the first of these that runs, and hasn't done so for longer than that.
std::optional<OfferEntry> FindFirstEntry(IContext& context, const std::vector<SpecialOfferSettingID>& offers,
    eng::TimeSpan sinceStart = eng::TimeSpan::max());

} // namespace Corvane
