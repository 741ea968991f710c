#pragma once

#include "engine/data/Guid.h"
#include "engine/types/Described.h"

namespace Corvane {

/// The enemies that the player was introduced to. It stays on the device, whoever plays there.
struct SeenEnemyData {
    DESCRIBED(SeenEnemyData)
    FIELD(std::vector<std::string>, SeenEnemyIds); // in the order of their first sight

    static SeenEnemyData Load();
    bool IsSeen(const eng::Guid& enemy) const;
    void MarkSeen(const eng::Guid& enemy); // for good: it is saved at once
};

} // namespace Corvane
