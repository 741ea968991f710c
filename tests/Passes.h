/*
 * A VIP service whose passes a test sets directly, as pointers that it doesn't own.
 */
#pragma once

#include "offers/IVipSystemService.h"

namespace Corvane {

/// Holds up to two VIP passes.
struct Passes final : IVipSystemService {
    std::vector<const Locatable*> GetPasses() const override
    {
        std::vector<const Locatable*> held{Held, AlsoHeld};
        // Null stands for no pass, so with neither set the list is empty.
        std::erase(held, nullptr);
        return held;
    }
    bool HasLifeTime(const Locatable&) const override { return false; }
    bool IsSilverActive() const override { return false; }
    // AlsoHeld only lengthens the list and doesn't make gold active.
    bool IsGoldActive() const override { return Held != nullptr; }
    const Locatable* Held = nullptr;
    const Locatable* AlsoHeld = nullptr;
};

} // namespace Corvane
