#pragma once

#include "core/Locatable.h"
#include "engine/base/Maths.h"
#include "inbox/messages/MessageSettings.h"

namespace Corvane {

/// Which message the letter's screen shows. Instead of it a RewardInfo is a letter from the cloud: its
/// message, and a gift that the player has already.
struct MessageOnScreen final : Locatable {
    explicit MessageOnScreen(const MessageSettingId& id, const std::optional<eng::Vec3>& row = {})
        : Id(id)
        , Row(row)
    {
    }
    MessageSettingId Id;
    std::optional<eng::Vec3> Row; // the place of its row in the list, which stays lit
};

} // namespace Corvane
