#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"
#include "platform/ConsentSnapshot.h"

namespace Corvane {

enum class ConsentRequest {
    AtStart, // what is known; it may ask whom it has to ask before anything else
    Change, // the player wants to answer anew
};

/// Others' software that asks players what may be known of them, and keeps their answers. Where it fails, the
/// snapshot says so, and may miss everything else.
class IConsentPlatform : public virtual Locatable {
public:
    virtual eng::Task<ConsentSnapshot> Request(ConsentRequest request) = 0;
};

} // namespace Corvane
