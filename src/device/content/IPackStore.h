#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "engine/types/Described.h"

#include <optional>
#include <string>
#include <vector>

namespace Corvane {

ENUMERATION(PackStatus, Downloading, Unpacking, Done, WaitsForWifi, Failed)
ENUMERATION(PackError, None, Unavailable, // this game has no such pack: it never will
    NoNetwork, AccessDenied, // the store wants to be left alone for a while
    NoRoom, Other)

struct PackNews {
    std::string Name;
    PackStatus Status;
    PackError Error = PackError::None;
    uint64_t Size = 0, Downloaded = 0; // bytes; a size of 0: unknown
};

/// The store's own delivery of what doesn't come with the game. It may fall silent at any time.
class IPackStore : public virtual Locatable {
public:
    virtual std::vector<std::string> MissingPacks() const = 0;
    virtual void Fetch(const std::vector<std::string>& packs) = 0; // goes on where it was
    virtual void StopFetching() = 0;
    eng::Notice<const PackNews&> News; // of those that it fetches

    /// The store's own question. Its answer shows in the news.
    virtual eng::Task<> AskForMobileData() = 0;

    virtual bool HasNetwork() const = 0;
    virtual std::optional<uint64_t> FreeBytes() const = 0; // of the device; none: unknown
};

} // namespace Corvane
