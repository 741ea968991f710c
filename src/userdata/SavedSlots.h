#pragma once

#include <span>
#include <string_view>

namespace Corvane {

/// The keys of the saved document in their order, which stored files keep. `Position` is the order in which
/// the modules load. Modules that this build lacks are carried through unchanged.
struct SlotPlace {
    std::string_view Key;
    int Position;
    bool IsClock = false; // it changes all the time; what the player does changes others, too
};

std::span<const SlotPlace> SavedSlots();

} // namespace Corvane
