#pragma once

#include "core/Locatable.h"
#include "engine/data/DateTime.h"

namespace Corvane {

/// How long the castle's stores take to fill, and what comes on top. VIP passes may have better ones.
class ICastleGenerationSettings : public virtual Locatable {
public:
    virtual eng::TimeSpan GetCoinRegenRate() const = 0;
    virtual eng::TimeSpan GetScrollRegenRate() const = 0;
    virtual eng::TimeSpan GetCardRegenRate() const = 0;
    virtual float GetResourceBonusPercentage() const = 0;
};

} // namespace Corvane
