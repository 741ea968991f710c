#pragma once

#include "core/Locatable.h"
#include "engine/data/Guid.h"
#include "engine/objects/Object.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// A list on a screen that can bring one of its things into view: a stage, a product, a card.
class IShowsThings : public virtual Locatable {
public:
    /// Answers what is to be pressed for it, once it can be. None: the thing isn't here, or can't be had yet.
    virtual eng::Task<eng::Handle<eng::Object>> ShowThing(eng::Guid settings) = 0;
};

} // namespace Corvane
