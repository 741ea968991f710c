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
    bool HasLifeTime(const Locatable&) const override { return false; }
    bool IsSilverActive() const override { return false; }
    bool IsGoldActive() const override { return Held != nullptr; }
    const Locatable* Held = nullptr;
};

} // namespace Corvane
