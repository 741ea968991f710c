#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"
#include "shop/ShopIds.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Corvane {

class IContext;

/// One of all things that are on offer now, whatever their kind.
struct OfferEntry {
    std::string Name;
    eng::AssetAddress Icon, Picture; // small and large
    eng::DateTime End; // local; the largest: none
    bool IsNew = false; // or something of it is to be claimed
    bool IsFree = false; // something of it costs nothing now
    bool IsOnMainScreen = false, IsInShop = false;
    int Priority = 0; // on the main screen
    std::function<eng::Task<>()> Open; // ends when the player has left it
};

/// The next to end stands first.
std::vector<OfferEntry> GetOfferEntries(IContext& context);
/// Of the first of these that runs.
std::optional<OfferEntry> FindFirstEntry(IContext& context, const std::vector<SpecialOfferSettingID>& offers);

} // namespace Corvane
