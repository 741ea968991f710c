#pragma once

namespace Corvane {

/// A jewel for a socket, both by their items' ids.
struct GemMove {
    int Gem; // -1: none, the socket only loses what it has
    int Replaced; // makes way for it; -1: the socket is empty
};

} // namespace Corvane
