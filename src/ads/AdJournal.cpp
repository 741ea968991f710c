#include "ads/AdJournal.h"

#include "engine/data/Clock.h"
#include "engine/data/Format.h"

#include <utility>

namespace Corvane {

namespace {

constexpr size_t MostEntries = 128, LongestEntry = 1536; // characters

} // namespace

void AdJournal::Start()
{
    if (std::exchange(m_IsRecording, true))
        return;
    Write("the journal begins; of ads that are shown already it knows no beginning");
}

void AdJournal::Write(const std::string& entry)
{
    if (!m_IsRecording)
        return;
    std::string line = eng::format("#{0} {1:O} ", ++m_Count, eng::now());
    for (const char c : entry.substr(0, LongestEntry))
        line += c == '\n' || c == '\r' ? ' ' : c;
    m_Entries.push_back(line + "\n");
    if (m_Entries.size() > MostEntries)
        m_Entries.pop_front();
}

void AdJournal::KeepFailure()
{
    m_LastFailure = RecentEntries();
}

std::string AdJournal::RecentEntries() const
{
    std::string entries;
    for (const std::string& entry : m_Entries)
        entries += entry;
    return entries;
}

std::string AdJournal::Export() const
{
    if (!m_IsRecording)
        return "The journal of ads has not been started.";
    const std::string failure
        = m_LastFailure.empty() ? "" : "--- up to the last failure ---\n" + m_LastFailure;
    return failure + "--- up to now, of " + std::to_string(m_Count) + " entries ---\n" + RecentEntries();
}

} // namespace Corvane
