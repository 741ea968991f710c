#pragma once

#include "core/Locatable.h"
#include "engine/base/Maths.h"
#include "engine/tasks/Task.h"
#include "ui/UiIds.h"

#include <string>

namespace Corvane {

enum class FlyOverLook { Normal, Critical };

/// Shows short texts that pop up and are gone. The tasks end with them; nobody has to wait.
class IFlyOverManager : public virtual Locatable {
public:
    /// At a place of the world, as the main camera sees it.
    virtual eng::Task<> ShowInUI(FlyOverSettingId kind, std::string text, eng::Vec3 worldPosition,
        FlyOverLook look = FlyOverLook::Normal)
        = 0;
    /// In canvas units from the middle of the screen.
    virtual eng::Task<> ShowInUI(
        FlyOverSettingId kind, std::string text, eng::Vec2 uiPosition, FlyOverLook look = FlyOverLook::Normal)
        = 0;
    virtual eng::Task<> ShowMessageInUI(std::string text, eng::Vec3 worldPosition) = 0;
    /// A short message near the upper edge of the screen: why a tap did nothing, or what comes next. It ends
    /// when a page opens or closes, unless it has only just come.
    virtual void Hint(std::string text) = 0;
    virtual void EndHint() = 0; // what it says is over
    void HintIfAny(std::string text) // not for empty texts
    {
        if (!text.empty())
            Hint(std::move(text));
    }

    /// Gets all kinds ready; texts that come earlier wait for it.
    virtual eng::Task<> AllocateCache() = 0;
    enum class Cache { Keep, Free };
    virtual void Clear(Cache cache) = 0; // ends all that are shown
};

} // namespace Corvane
