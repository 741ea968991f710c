/*
 * Keeps the way back as a vector with the top last, and derives from it which screens a scene
 * should have open. Add gives an entry its visit, by which Remove and SetReady find it even after
 * positions have shifted, and a copy number, by which ScreensOf merges entries that share a
 * screen. Pointers from FromTop and Find lead into the vector, so they hold only until it next
 * changes.
 */
#include "ui/sceneries/SceneryStack.h"

#include "engine/base/Error.h"

#include <algorithm>

namespace Corvane {

std::string SceneryStackObject::ToString() const
{
    return "StackObject: " + SceneryId.ToString() + " " + CurrentSceneId.ToString()
        + (IsReady ? " True" : " False");
}

SceneryStackObject SceneryStack::Add(SceneryStackObject entry, At at)
{
    if (at == At::UnderTop && Count() < 2)
        throw eng::Error(eng::ErrorKind::InvalidState,
            "AddOnTop FALSE to stack with 0 or 1 items is not allowed!!! " + entry.ToString());
    entry.Visit = std::make_shared<char>();
    // Done before the insertion, so that the entry isn't compared with itself. UnderTop then turns
    // A, B into A, C, B.
    entry.Copy = GetFreeCopy(entry);
    m_Entries.insert(m_Entries.end() - (at == At::Top ? 0 : 1), entry);
    return entry;
}

// Finds the lowest number not taken by the same screen in the same scene; two entries without data
// don't block each other. If copy 0 has data, a first visit without data gets 1, a second one
// shares that 1, and a further visit with data gets 2.
int SceneryStack::GetFreeCopy(const SceneryStackObject& entry) const
{
    const auto isTaken = [&](int copy) {
        return std::ranges::any_of(m_Entries, [&](const SceneryStackObject& other) {
            return other.ScreenId == entry.ScreenId && other.CurrentSceneId == entry.CurrentSceneId
                && other.Copy == copy && !(other.Data.IsEmpty() && entry.Data.IsEmpty());
        });
    };
    int copy = 0;
    while (isTaken(copy))
        ++copy;
    return copy;
}

void SceneryStack::Remove(const SceneryVisit& visit)
{
    std::erase_if(m_Entries, [&](const SceneryStackObject& entry) { return entry.Visit == visit; });
}

void SceneryStack::SetReady(const SceneryVisit& visit)
{
    for (SceneryStackObject& entry : m_Entries)
        if (entry.Visit == visit)
            entry.IsReady = true;
}

void SceneryStack::HandToTop(const SceneryData& data)
{
    if (!IsEmpty() && !data.IsEmpty())
        m_Entries.back().Data = data;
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

std::vector<OpenScreen> SceneryStack::ScreensOf(const SceneSettingId& sceneId) const
{
    std::vector<OpenScreen> screens;
    for (size_t i = Count(); i-- > 0;) {
        const SceneryStackObject& entry = m_Entries[i];
        // Going down from the top, the first entry for a screen and copy wins, so its visit and
        // data count. A, B, A without data gives A, B here, and B, A after the reversal.
        const bool isLater = std::ranges::any_of(screens, [&](const OpenScreen& screen) {
            return screen.Id == entry.ScreenId && screen.Copy == entry.Copy;
        });
        if (entry.CurrentSceneId == sceneId && !isLater)
            screens.push_back({entry.ScreenId, entry.Visit, entry.Data, entry.IsReady, entry.Copy});
    }
    std::ranges::reverse(screens);
    return screens;
}

void SceneryStack::ForgetOldVisits(const ScenerySettingId& shown)
{
    std::vector<ptrdiff_t> visits; // below the top, the later one first
    // Signed, because the start is negative for a stack with fewer than two entries.
    for (ptrdiff_t i = std::ssize(m_Entries) - 2; i >= 0 && visits.size() < 2; --i)
        if (m_Entries[static_cast<size_t>(i)].SceneryId == shown)
            visits.push_back(i);
    const bool isCircle = visits.size() == 2 && visits[0] - visits[1] > 1; // else they wait for their turn
    // The end is exclusive, so the newer visit stays: showing A on A, B, A, C erases A, B and
    // leaves A, C. Neighbours, as in A, A, C, are kept.
    if (isCircle)
        m_Entries.erase(m_Entries.begin() + visits[1], m_Entries.begin() + visits[0]);
}

} // namespace Corvane
