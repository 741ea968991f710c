#pragma once

#include "userdata/SaveCopies.h"

namespace Corvane {

/// The files of castles that were put aside whole. Each is kept until all that was played in it is in the one
/// that is played, and all that was paid for.
class OtherCastles {
public:
    void Keep(const std::string& text); // at once: what it was read from is about to be replaced
    /// Sorts what lies here. Other accounts' castles wait until those are signed in.
    void Look(const SaveCopy& played, const std::string& userId);

    const std::vector<std::string>& Offered() const { return m_Offered; }
    const std::vector<std::string>& Settled() const { return m_Settled; } // the played one goes on from them
    void Replace(const std::string& text, const std::string& settled);
    static void Remove(const std::string& text);

private:
    std::vector<std::string> m_Offered, m_Settled;
};

} // namespace Corvane
