#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Corvane {

/// One saved document, and what tells it from others.
struct SaveCopy {
    explicit SaveCopy(std::string text);

    std::string Text; // empty: there is none
    bool IsDocument = false; // else only its text is known
    int64_t Version = -1;
    double Time = 0; // the cloud may round its last digits off
    std::string UserId, PlayerId; // the account, and the player whom all copies of one castle share

    bool IsOf(const std::string& userId) const { return UserId.empty() || UserId == userId; }
};

/// What a start may load the player from.
class SaveCopies {
public:
    /// `lastGood` counts only where there is a save on the device; `userId` is empty while nobody is signed
    /// in.
    SaveCopies(std::string cloud, std::string device, std::string lastGood, std::string userId);

    const SaveCopy Cloud, Device, LastGood;

    /// The best first.
    std::vector<const SaveCopy*> InLoadOrder() const;
    /// Whether the cloud's copy holds all that the device's does.
    bool IsDeviceOutdated() const;
    /// Whether the device's save may be played by this player.
    bool IsDeviceOurs() const { return IsOurs(Device); }
    /// Those that hold something of this player which the one that is played doesn't.
    std::vector<std::string> DifferentFrom(const SaveCopy& played) const;

private:
    bool IsOurs(const SaveCopy& local) const;

    std::string m_UserId;
};

} // namespace Corvane
