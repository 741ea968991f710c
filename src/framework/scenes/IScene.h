#pragma once

#include "core/Locatable.h"
#include "framework/scenes/SceneIds.h"

namespace Corvane {

class IContext;
class ScreenHolder;

/// An open scene, for its own services and for those that hear of all scenes.
class IScene : public virtual Locatable {
public:
    virtual const SceneSettingId& GetSceneId() const = 0;
    virtual IContext& GetContext() = 0;
    virtual ScreenHolder* GetScreenHolder() const = 0; // none in scenes without screens
};

} // namespace Corvane
