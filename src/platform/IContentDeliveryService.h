#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "engine/types/Described.h"

#include <optional>

namespace Corvane {

ENUMERATION(ContentDeliveryFailure, Unknown, Network, Storage, NeedsMobileData, Fatal)

/// Fetches the parts of the game that don't come with it.
class IContentDeliveryService : public virtual Locatable {
public:
    /// The one download: everybody waits for the same. Ends when all is present.
    virtual eng::Task<> EnsureContentAsync() = 0;

    virtual bool IsComplete() const = 0;
    virtual bool HasDeterminateProgress() const = 0; // false: nobody knows how much there is to fetch
    virtual float Progress() const = 0; // 0..1
    virtual std::optional<uint64_t> DownloadedBytes() const = 0;
    virtual std::optional<uint64_t> TotalBytes() const = 0;
    virtual std::optional<ContentDeliveryFailure> LastFailure() const = 0;
    virtual void RequestMobileData() = 0; // if packs wait for Wi-Fi, the store asks the player again
    virtual void RetryNow() = 0; // instead of waiting for the next try
};

} // namespace Corvane
