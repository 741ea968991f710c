#include "userdata/SaveHistory.h"

#include <algorithm>
#include <sstream>
#include <tuple>

namespace Corvane {

namespace {

constexpr std::string_view Nameless = "?";
constexpr size_t Longest = 200; // stretches; each save carries them

} // namespace

SaveHistory::SaveHistory(std::string_view text, int64_t version)
{
    std::istringstream words{std::string(text)};
    for (Stretch stretch; words >> stretch.Name >> stretch.Version;)
        m_Stretches.push_back(stretch);
    if (version > Version())
        m_Stretches.push_back({version, std::string(Nameless)});
}

std::string SaveHistory::Write() const
{
    std::string text;
    for (const Stretch& stretch : m_Stretches)
        text += (text.empty() ? "" : " ") + stretch.Name + " " + std::to_string(stretch.Version);
    return text;
}

void SaveHistory::GoOn(std::string_view stretch, int64_t version)
{
    if (m_Stretches.empty() || m_Stretches.back().Name != stretch)
        m_Stretches.push_back({version, std::string(stretch)});
    m_Stretches.back().Version = version;
    if (m_Stretches.size() > Longest)
        m_Stretches.erase(m_Stretches.begin());
}

void SaveHistory::TakeIn(const SaveHistory& other)
{
    for (const Stretch& stretch : other.m_Stretches)
        if (std::ranges::find(m_Stretches, stretch) == m_Stretches.end())
            m_Stretches.push_back(stretch);
    // A choice may name a stretch without a new version. What it chose from was there before, and tells by
    // its place where it begins.
    std::ranges::sort(m_Stretches, {}, [](const Stretch& stretch) {
        return std::tuple(stretch.Version, stretch.Name != Nameless, stretch.Name);
    });
}

bool SaveHistory::IsNamed() const
{
    return m_Stretches.empty() || m_Stretches.back().Name != Nameless;
}

bool SaveHistory::IsForgottenBy(const SaveHistory& later) const
{
    return later.m_Stretches.size() >= Longest && later.m_Stretches.front().Version > Version();
}

bool SaveHistory::IsPartOf(const SaveHistory& later) const
{
    if (m_Stretches.empty())
        return true;
    const Stretch& last = m_Stretches.back();
    int64_t before = 0; // nameless ones are told apart by where they begin
    for (const Stretch& stretch : later.m_Stretches) {
        if (stretch.Name == last.Name && stretch.Version >= last.Version
            && (last.Name != Nameless || before < last.Version))
            return true;
        before = stretch.Version;
    }
    return false;
}

} // namespace Corvane
