#pragma once

#include "core/Locatable.h"

#include <string>
#include <vector>

namespace Corvane {

/// The player's castles that were played on their own, on another device or from an older save, and have
/// given way to the one that is played. They lie on this device until the player has decided.
class IOtherCastles : public virtual Locatable {
public:
    virtual const std::vector<std::string>& GetOtherCastles() const
        = 0; // as they were saved, the latest last
    /// The next start plays that one in place of this one, on all devices. Nothing more is saved until then.
    virtual void GoOnWith(const std::string& castle) = 0;
    virtual void LetGo(const std::string& castle) = 0;
    /// Of castles that lie here until their players are signed in.
    virtual std::vector<std::string> GetFilesOfOthers() const = 0;
};

} // namespace Corvane
