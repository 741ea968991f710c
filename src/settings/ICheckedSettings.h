#pragma once

#include "core/Locatable.h"

#include <string>
#include <vector>

namespace Corvane {

/// Settings that know mistakes which no type shows. The checker of all settings asks them.
class ICheckedSettings : public virtual Locatable {
public:
    virtual std::vector<std::string> GetMistakes() const = 0; // "has a price of nothing"
};

} // namespace Corvane
