/*
 * Keeps the list of seen enemies as text ids in local data under one key. Load reads it, and
 * MarkSeen writes the whole list back after each new entry.
 */
#include "battle/hud/SeenEnemyData.h"

#include "core/LocalDataUtility.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr std::string_view DataKey = "SeenEnemies";

} // namespace

SeenEnemyData SeenEnemyData::Load()
{
    SeenEnemyData data;
    // With nothing stored yet the list stays empty, so each enemy counts as new.
    if (LocalDataUtility::DataExists(DataKey))
        LocalDataUtility::LoadObject(data, DataKey);
    return data;
}

bool SeenEnemyData::IsSeen(const eng::Guid& enemy) const
{
    return std::ranges::find(SeenEnemyIds, enemy.toText()) != SeenEnemyIds.end();
}

void SeenEnemyData::MarkSeen(const eng::Guid& enemy)
{
    // Keeps ids unique and spares a save when nothing changes.
    if (IsSeen(enemy))
        return;
    SeenEnemyIds.push_back(enemy.toText());
    LocalDataUtility::SaveObject(*this, DataKey);
}

} // namespace Corvane
