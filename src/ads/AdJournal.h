#pragma once

#include <deque>
#include <string>

namespace Corvane {

/// The last things that happened to ads, for whoever looks for a fault on a player's phone. Nothing is
/// written before somebody starts it.
class AdJournal {
public:
    void Start();
    void Write(const std::string& entry);
    void KeepFailure(); // what led to it, until the next one
    std::string Export() const;

private:
    std::string RecentEntries() const;

    std::deque<std::string> m_Entries; // lines
    std::string m_LastFailure;
    int m_Count = 0; // of all that were written
    bool m_IsRecording = false;
};

} // namespace Corvane
