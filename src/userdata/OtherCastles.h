#pragma once

#include "userdata/SaveCopies.h"

#include <functional>
#include <memory>

namespace Corvane {

class IReplacedSaves;
class UserDocument;

/// The castles that have given way to the one that is played. What was played on its own lies here whole, in
/// a file, until all that was played in it is in the played one, and all that was paid for.
class OtherCastles {
public:
    void Keep(const std::string& text); // at once: what it was read from is about to be replaced
    /// Sorts what lies here. Other players' castles wait until they play here again.
    void Look(const SaveCopy& played, const CastleOwner& player);
    const std::vector<std::string>& Offered() const { return m_Offered; }
    static std::vector<std::string> FilesOfOthers(const CastleOwner& player);
    /// The castle that the player had here before somebody else played; empty without one.
    static SaveCopy LastOf(const CastleOwner& player);

    /// One that isn't kept: all that was played in it goes on.
    void GaveWay(std::string text) { m_Replaced.push_back(std::move(text)); }
    /// The played castle lacks something that was paid for or given in one of them, as far as anybody knows.
    bool MayOweThings() const { return !m_Replaced.empty() || !m_Settled.empty() || !m_Offered.empty(); }
    void TakeOver(IReplacedSaves& listeners); // each time all: whoever hears it gives nothing twice
    void RemoveSettled(const std::function<bool(const UserDocument&)>& hasAllPaid) const;

    // What the player may do with one that is offered. `stretch` is the played castle's last one.

    /// Throws for a damaged one.
    static std::unique_ptr<UserDocument> Open(const std::string& text);
    /// Puts the played one aside, and makes the chosen one go on from it, past that version.
    void PutInPlaceOf(
        UserDocument& played, UserDocument& chosen, const std::string& stretch, int pastVersion);
    void LetGo(const std::string& text, UserDocument& played, const std::string& stretch);
    static void Remove(const std::string& text);

private:
    std::vector<std::string> m_Offered;
    std::vector<std::string> m_Settled; // the played one goes on from them
    std::vector<std::string> m_Replaced;
};

} // namespace Corvane
