#include "inbox/delivery/InboxReward.h"

#include "engine/base/Error.h"
#include "engine/data/Text.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemCategory.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr size_t MaximumItems = 100;
constexpr size_t MaximumMessageLength = 2048;

void Check(bool isFine, const char* mistake)
{
    if (!isFine)
        throw eng::Error(eng::ErrorKind::InvalidData, mistake);
}

void MayWait(bool isPossible, const char* reason)
{
    if (!isPossible)
        throw InboxDeferredException(reason);
}

std::optional<eng::Guid> ReadId(const eng::Json& id)
{
    return id.isText() ? eng::Guid::parse(id.asText()) : std::nullopt;
}

/// Empty for items without a rarity of their own.
RaritySettingId ReadRarity(const IItemSettings& item, const eng::Json& value)
{
    const auto* settings = dynamic_cast<const IRarityItemSetting*>(&item);
    if (!settings || !settings->SavedByRarity()) {
        Check(value.isNull() || value == eng::Json(""), "This item does not store a selectable rarity.");
        return {};
    }
    const std::optional<eng::Guid> id = ReadId(value);
    Check(id.has_value(), "Choose a rarity for this item.");
    const std::vector<RaritySettingId> supported = settings->GetSupportedRarities();
    MayWait(std::ranges::find(supported, RaritySettingId(*id)) != supported.end(),
        "Reward rarity is not supported by this item in this client.");
    return RaritySettingId(*id);
}

/// Stacks of one kind become one entry, all else has one for each piece.
void AddItem(const eng::Json& json, ItemList& items)
{
    const std::optional<eng::Guid> id = json.isObject() ? ReadId(json["itemId"]) : std::nullopt;
    const int64_t count = id ? json["count"].asInteger() : 0;
    Check(count >= 1 && count <= INT32_MAX, "Reward items require a valid ID and a positive quantity.");
    const ItemSettingsID sid(*id);
    MayWait(sid.IsValid(Report::Silent), "Reward item is not available in this client.");
    Check(sid->Category() != ItemCategory::BonusAbility,
        "Gameplay-only bonus abilities cannot be granted persistently.");
    const RaritySettingId rarity = ReadRarity(*sid.GetSettings(), json["rarityId"]);
    const auto known = std::ranges::find(items, sid, &InventoryItemCreateData::Sid);
    if (sid->IsStackable() && known != items.end()) {
        Check(known->Rid == rarity, "A stackable item cannot have multiple rarities.");
        Check(count <= INT32_MAX - known->Count, "A reward is too large.");
        known->Count += static_cast<int>(count);
        return;
    }
    const auto entries = sid->IsStackable() ? 1 : static_cast<size_t>(count);
    Check(entries <= MaximumItems - items.size(), "A reward can contain at most 100 inventory entries.");
    items.insert(items.end(), entries, {sid, sid->IsStackable() ? static_cast<int>(count) : 1, rarity});
}

} // namespace

InboxReward InboxReward::Read(const eng::Json& payload)
{
    Check(payload.isObject(), "Inbox payload is missing.");
    InboxReward reward;
    if (!payload["message"].isNull())
        reward.Message = payload["message"].asText();
    const size_t count = payload["items"].size();
    Check(payload["items"].isList() && count >= 1 && count <= MaximumItems
            && eng::utf16Length(reward.Message) <= MaximumMessageLength,
        "A reward needs 1 to 100 items and a message of at most 2048 characters.");
    for (const eng::Json& item : payload["items"].items())
        AddItem(item, reward.Items);
    return reward;
}

void InboxReward::RequireRoom(const IInventoryController& inventory) const
{
    for (const InventoryItemCreateData& item : Items) {
        const ItemPointer owned = inventory.GetFirstItemByID(item.Sid);
        MayWait(!owned || !owned->IsStack() || item.Count <= INT32_MAX - owned->GetCount(),
            "Reward would overflow the player's item balance.");
    }
}

} // namespace Corvane
