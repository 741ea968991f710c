#pragma once

#include "engine/ui/PointerHandlers.h"

namespace eng {

/// What takes drags or the wheel in some directions only: lists. Where several lie in one another, a strip
/// within a column, each movement goes to the nearest that can follow it; where none can, to the nearest.
class MovesAlong {
public:
    virtual bool movesAlong(Vec2 way) const = 0;

protected:
    ~MovesAlong() = default;
};

template <class Handler> Object* handlerAlong(Object* object, Vec2 way)
{
    const auto follows = [way](const Component* component) {
        const auto* list = component->isRunning() ? as<const MovesAlong>(component) : nullptr;
        return !list || list->movesAlong(way);
    };
    Object* const nearest = handlerAbove<Handler>(object);
    for (Object* next = nearest; next; next = handlerAbove<Handler>(next->parent()))
        if (std::ranges::all_of(next->components(), follows))
            return next;
    return nearest;
}

} // namespace eng
