#pragma once

#include "offers/IVipSystemService.h"

namespace Corvane {

/// Holds one VIP pass, or none.
struct Passes final : IVipSystemService {
    std::vector<const Locatable*> GetPasses() const override
    {
        if (Held)
            return {Held};
        return {};
    }
    const Locatable* Held = nullptr;
};

} // namespace Corvane
