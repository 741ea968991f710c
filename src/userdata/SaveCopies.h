#pragma once

#include "userdata/IUser.h"
#include "userdata/SaveHistory.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Corvane {

/// Whose castle it is, or who plays. What nobody knows is empty: the account before the first sign-in or
/// without a net, the mark of a guest.
struct CastleOwner {
    std::string Account; // in the cloud
    std::string Mark; // of the platform's player
};

/// One saved document, and what tells it from others.
struct SaveCopy {
    explicit SaveCopy(std::string text);

    std::string Text; // empty: there is none
    bool IsDocument = false; // else only its text is known
    int64_t Version = -1;
    double Time = 0; // the cloud may round its last digits off
    int64_t Battles = 0;
    CastleOwner Owner;
    std::string PlayerId; // all copies of one castle share it
    SaveHistory History;

    bool HasOwner() const { return !Owner.Account.empty() || !Owner.Mark.empty(); }
    bool MayBeOf(const CastleOwner& player) const; // nothing speaks against it
    bool IsOf(const CastleOwner& player) const; // something speaks for it, or it has no owner
    /// All that was played in it was played in that one, too.
    bool IsPartOf(const SaveCopy& later) const;
};

/// What a start may load the player from: it answers which copy is played, and what becomes of the others.
class SaveCopies {
public:
    /// `lastGood`: what lies here beside the device's save, or had given way to another player's.
    SaveCopies(SaveCopy cloud, SaveCopy device, SaveCopy lastGood, CastleOwner player);

    const SaveCopy Cloud, Device, LastGood;

    struct Choice {
        const SaveCopy* Copy;
        std::vector<std::string> Texts; // read one over the other; only the last one, when that fails
    };
    std::vector<Choice> InLoadOrder() const; // the best first

    struct Outcome {
        LocalSaveFate Device = LocalSaveFate::Played;
        /// They hold something of this player which the one that is played doesn't.
        std::vector<const SaveCopy*> Replaced;
        std::vector<const SaveCopy*> Castles; // of these, or of another account: what was played on its own
    };
    /// `played` is the first that could be loaded, or none. There is a save on the device.
    Outcome After(const SaveCopy* played) const;

private:
    bool IsOurs(const SaveCopy& local) const;
    std::vector<const SaveCopy*> Ordered() const;

    CastleOwner m_Player;
};

} // namespace Corvane
