#pragma once

#include "engine/objects/Handle.h"

/// The game. Where two features share a class name, the later one's stands in a namespace of its feature.
namespace Corvane {

/// What a locator can hold: services, settings, saved modules, states, data handed to screens. Interfaces
/// that are looked up derive from it virtually, so that a class may have many of them.
class Locatable {
public:
    Locatable() = default;
    Locatable(const Locatable&) { } // a copy has a life of its own
    Locatable& operator=(const Locatable&) { return *this; }
    virtual ~Locatable() = default;

    /// Lets callbacks notice that this object is gone.
    const eng::LifeMark& lifeMark() const { return m_LifeMark; }

private:
    eng::LifeMark m_LifeMark;
};

} // namespace Corvane
