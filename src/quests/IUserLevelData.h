#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// The player's level, and up to which one the player has been told.
class IUserLevelData : public virtual Locatable {
public:
    virtual int GetLevel() const = 0;
    virtual void SetLevel(int level) = 0;
    virtual bool HasLevelToAnnounce() const = 0;
    virtual int GetLastAnnouncedLevel() const = 0;
    virtual void SetLevelAsAnnounced(int level) = 0;
};

} // namespace Corvane
