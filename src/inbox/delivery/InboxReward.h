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

    /// Throws for what is no reward; an InboxDeferredException for one that has to wait.
    static InboxReward Read(const eng::Json& payload, const IInventoryController& inventory);
};

/// The message is good, but this player can't have it yet.
class InboxDeferredException final : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

} // namespace Corvane
