#include "ui/sceneries/SceneryStack.h"

#include "engine/base/Error.h"

#include <algorithm>

namespace Corvane {

std::string SceneryStackObject::ToString() const
{
    return "StackObject: " + SceneryId.ToString() + " " + CurrentSceneId.ToString()
        + (IsReady ? " True" : " False");
}

uint64_t SceneryStack::Add(const ScenerySettingId& id, const SceneSettingId& sceneId, At at)
{
    const SceneryStackObject entry{id, sceneId, false, ++m_LastNumber};
    if (at == At::UnderTop && Count() < 2)
        throw eng::Error(eng::ErrorKind::InvalidState,
            "AddOnTop FALSE to stack with 0 or 1 items is not allowed!!! " + entry.ToString());
    m_Entries.insert(m_Entries.end() - (at == At::Top ? 0 : 1), entry);
    return entry.Number;
}

void SceneryStack::Remove(uint64_t number)
{
    std::erase_if(m_Entries, [number](const SceneryStackObject& entry) { return entry.Number == number; });
}

void SceneryStack::SetReady(uint64_t number)
{
    for (SceneryStackObject& entry : m_Entries)
        if (entry.Number == number)
            entry.IsReady = true;
}

const SceneryStackObject* SceneryStack::FromTop(size_t position) const
{
    return position < Count() ? &m_Entries[Count() - 1 - position] : nullptr;
}

const SceneryStackObject* SceneryStack::Find(const ScenerySettingId& id) const
{
    const auto found = std::find_if(m_Entries.rbegin(), m_Entries.rend(),
        [&](const SceneryStackObject& entry) { return entry.SceneryId == id; });
    return found == m_Entries.rend() ? nullptr : &*found;
}

size_t SceneryStack::CountOf(const ScenerySettingId& id) const
{
    return static_cast<size_t>(std::count_if(m_Entries.begin(), m_Entries.end(),
        [&](const SceneryStackObject& entry) { return entry.SceneryId == id; }));
}

int SceneryStack::PositionInScene(const SceneryStackObject& wanted) const
{
    std::vector<ScenerySettingId> met;
    for (size_t i = 0; i < Count(); ++i) {
        const SceneryStackObject& entry = *FromTop(i);
        if (entry.CurrentSceneId != wanted.CurrentSceneId)
            continue;
        if (entry.SceneryId == wanted.SceneryId)
            return static_cast<int>(met.size());
        if (std::find(met.begin(), met.end(), entry.SceneryId) == met.end())
            met.push_back(entry.SceneryId);
    }
    return -1;
}

std::vector<SceneryStackObject> SceneryStack::ForgetOldVisits(const ScenerySettingId& shown)
{
    std::vector<size_t> visits; // below the top, the later one first
    for (size_t i = Count(); i-- > 1 && visits.size() < 2;)
        if (m_Entries[i - 1].SceneryId == shown)
            visits.push_back(i - 1);
    if (visits.size() < 2)
        return {};
    const auto first = m_Entries.begin() + static_cast<ptrdiff_t>(visits[1]);
    const auto last = m_Entries.begin() + static_cast<ptrdiff_t>(visits[0]);
    std::vector<SceneryStackObject> forgotten(first, last);
    m_Entries.erase(first, last);
    return forgotten;
}

} // namespace Corvane
