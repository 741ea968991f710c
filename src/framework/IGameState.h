/*
 * Declares listener interfaces that a service derives from to be told of events;
 * GameDependencyManager sends the scene and gameplay ones. The virtual base gives a class that
 * implements several of them a single Locatable.
 */
#pragma once

#include "core/Locatable.h"
#include "engine/types/Described.h"

// What a game service may hear of the game, its scenes and its runs.
namespace Corvane {

// Declarations are enough here, since both types are used only by reference.
class DependencyLocator;
class IScene;

ENUMERATION(MemoryUsage, Unknown, Low, Medium, High, Critical)

class IGameState : public virtual Locatable {
public:
    // Empty defaults let a listener override just the events it needs.
    virtual void GameStarted() { }
    virtual void GameStartFailed() { } // players look at a dead screen
    virtual void OnAppGamePause(bool isPaused) { static_cast<void>(isPaused); }
    virtual void OnAppGameFocus(bool hasFocus) { static_cast<void>(hasFocus); }
    virtual void OnAppWantsToQuit() { }
};

class ISceneState : public virtual Locatable {
public:
    virtual void SceneStarted(IScene& scene) { static_cast<void>(scene); }
    virtual void SceneFinished(IScene& scene) { static_cast<void>(scene); }
    virtual void SceneActivated(IScene& scene, const DependencyLocator& dataDelivery)
    {
        static_cast<void>(scene), static_cast<void>(dataDelivery);
    }
    virtual void SceneDeActivated(IScene& scene) { static_cast<void>(scene); }
};

class IGameplayState : public virtual Locatable {
public:
    // Called with false during initialization, before any run, so false must be harmless when
    // nothing has started.
    virtual void ChangeGameplayState(bool gameplayRunning) = 0;
};

class IGameMemory : public virtual Locatable {
public:
    virtual void OnMemoryUsageChanged(MemoryUsage usage) = 0;
};

} // namespace Corvane
