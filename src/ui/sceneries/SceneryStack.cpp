#include "ui/sceneries/SceneryStack.h"

#include "engine/base/Error.h"

#include <algorithm>

namespace Corvane {

std::string SceneryStackObject::ToString() const
{
    return "StackObject: " + SceneryId.ToString() + " " + CurrentSceneId.ToString()
        + (IsReady ? " True" : " False");
}

uint64_t SceneryStack::Add(SceneryStackObject entry, At at)
{
    if (at == At::UnderTop && Count() < 2)
        throw eng::Error(eng::ErrorKind::InvalidState,
            "AddOnTop FALSE to stack with 0 or 1 items is not allowed!!! " + entry.ToString());
    entry.Number = ++m_LastNumber;
    m_Entries.insert(m_Entries.end() - (at == At::Top ? 0 : 1), std::move(entry));
    return m_LastNumber;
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

void SceneryStack::HandToTop(const SceneryData& data)
{
    if (IsEmpty() || data.Records().empty())
        return;
    m_Entries.back().Data = data;
    m_Entries.back().Number = ++m_LastNumber;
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
        const bool isLater = std::ranges::any_of(
            screens, [&](const OpenScreen& screen) { return screen.Id == entry.ScreenId; });
        if (entry.CurrentSceneId == sceneId && !isLater)
            screens.push_back({entry.ScreenId, entry.Number, entry.Data, entry.IsReady});
    }
    std::ranges::reverse(screens);
    return screens;
}

void SceneryStack::ForgetOldVisits(const ScenerySettingId& shown)
{
    std::vector<ptrdiff_t> visits; // below the top, the later one first
    for (ptrdiff_t i = std::ssize(m_Entries) - 2; i >= 0 && visits.size() < 2; --i)
        if (m_Entries[static_cast<size_t>(i)].SceneryId == shown)
            visits.push_back(i);
    if (visits.size() == 2)
        m_Entries.erase(m_Entries.begin() + visits[1], m_Entries.begin() + visits[0]);
}

} // namespace Corvane
