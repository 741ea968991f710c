#pragma once

#include "engine/data/Json.h"
#include "inventory/InventoryItemCreateData.h"

#include <stdexcept>

namespace Corvane {

class IInventoryController;

/// What a message gives, and the words that come with it.
struct InboxReward {
    static constexpr std::string_view MessageType = "inventory.reward";
    static constexpr int SchemaVersion = 1;

    ItemList Items;
    std::string Message;

    /// Throws for what is no reward; an InboxDeferredException for one that this version doesn't know yet.
    static InboxReward Read(const eng::Json& payload);
    /// Throws an InboxDeferredException when the player has no room for it.
    void RequireRoom(const IInventoryController& inventory) const;
};

/// The message is good, but this player can't have it yet.
class InboxDeferredException final : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

} // namespace Corvane
