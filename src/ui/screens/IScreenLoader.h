#pragma once

#include "engine/objects/Object.h"
#include "engine/tasks/Task.h"
#include "ui/UiIds.h"

namespace Corvane {

class ScreenView;

/// Where a holder's screens come from.
class IScreenLoader {
public:
    virtual ~IScreenLoader() = default;
    /// A new screen, switched off, below the parent.
    virtual eng::Task<ScreenView*> LoadScreen(ScreenSettingID id, eng::Handle<eng::Object> parent) = 0;
    virtual void UnloadScreen(const ScreenSettingID& id) = 0; // its object is gone
};

} // namespace Corvane
