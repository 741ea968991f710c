#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane {

/// The stretches of play that a saved castle consists of: each start of the game that was played on adds one,
/// on whichever device. So it is known of any two copies whether one goes on from the other, or both have
/// gone on since the version that they last had in common.
class SaveHistory {
public:
    SaveHistory() = default;
    /// As it was written; `version` is that of the copy. What a build without histories has saved has no
    /// name.
    SaveHistory(std::string_view text, int64_t version);
    std::string Write() const;

    void GoOn(std::string_view stretch, int64_t version); // the castle has reached it
    void TakeIn(const SaveHistory& other); // whose castle shall count as one that this one goes on from
    bool IsPartOf(const SaveHistory& later) const;
    /// The later one is full, and begins above this one: nobody knows whether it is a part of it.
    bool IsForgottenBy(const SaveHistory& later) const;
    bool IsNamed() const; // by a build that has histories

private:
    struct Stretch {
        int64_t Version = 0; // that it led to
        std::string Name;
        bool operator==(const Stretch&) const = default;
    };
    int64_t Version() const { return m_Stretches.empty() ? 0 : m_Stretches.back().Version; }

    std::vector<Stretch> m_Stretches; // the latest last
};

} // namespace Corvane
