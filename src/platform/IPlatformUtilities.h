#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"

#include <string>
#include <vector>

namespace Corvane {

struct Mail {
    std::string Subject, Body;
    std::vector<std::string> To{}, Cc{}, Bcc{};
};

/// What the device does for the game beside running it.
class IPlatformUtilities : public virtual Locatable {
public:
    /// Opens a page (https) or begins a mail (mailto). False: it is neither, or nobody opens links here.
    virtual bool OpenLink(const std::string& link) = 0;

    virtual std::string GetPlatformName() const = 0; // "Linux", "Android"
    virtual std::string GetThisAppIdentifier() const = 0; // in the store
    virtual void OpenThisAppStorePage() = 0;
    virtual void OpenAppStorePage(const std::string& appId) = 0;

    /// Invites a friend. `claimShareReward` is called unless the player is known to have changed their mind.
    virtual void Share(const eng::Callback<>& claimShareReward) = 0;
    /// Opens a new mail that the player can change and send.
    virtual void ShareMail(const Mail& mail) = 0;
    /// A long text, with the game's version in the subject. It is also kept as a file, named in the mail.
    virtual void SendToMail(const std::string& subject, const std::string& content) = 0;

    virtual bool CanAskForReview() const = 0; // there is a store that takes stars
    virtual void AskForReviewNow() = 0; // the platform decides whether it really asks
};

} // namespace Corvane
