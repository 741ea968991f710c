#pragma once

#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

class ScreenItem;
class ScreenView;

/// Hears when the player is somewhere else. Either id may be empty.
class ISceneryState {
public:
    virtual void OnFirstScenery(const ScenerySettingId& newTop) { static_cast<void>(newTop); }
    virtual void OnSceneryChange(const ScenerySettingId& oldTop, const ScenerySettingId& newTop) = 0;
    virtual void OnSceneryClose(const ScenerySettingId& oldTop, const ScenerySettingId& newTop) = 0;

protected:
    ~ISceneryState() = default;
};

/// The screen that a scenery got (perhaps none), and the visit that it is open for.
struct ShownScreen {
    std::shared_ptr<ScreenItem> Item;
    std::weak_ptr<const void> Visit;
};

/// What became of a request to show a scenery; nobody has to ask. The waits throw why it failed.
class ShowSceneryOperation {
public:
    explicit ShowSceneryOperation(eng::Task<ShownScreen> shown)
        : m_Shown(std::move(shown))
    {
    }
    eng::Task<ScreenView*> WaitForShow() const;
    eng::Task<ScreenView*> WaitForHide() const; // until this visit is over, or its scene
    eng::Task<ScreenView*> WaitWhileOnTop() const;

private:
    eng::Task<ShownScreen> m_Shown;
};

// Six words for what players see:
//   scene    a world with its services: the hub, the map, the battle. One is current, others may stay loaded.
//   screen   a page or dialog over it: a template whose root has a view.
//   view     the code of a screen (ScreenView); its parts are widgets (ScreenWidget).
//   item     one screen of a scene, loaded or not (ScreenItem). It takes the view through its life.
//   holder   the screens of one scene (ScreenHolder): shows and hides them as the way back wants it.
//   scenery  a place that players go to: a screen, and the scene it is in. Features know only these.

/// Where the player is and was: every feature shows and closes its screens through it. Requests are carried
/// out one after the other; those of a scenery that doesn't exist throw.
class ISceneryService : public virtual Locatable {
public:
    enum class Included { No, Yes };

    /// With data it's a new visit, whatever is open. Without, a scenery that is on top stays as it is.
    virtual ShowSceneryOperation Show(const ScenerySettingId& sceneryId, SceneryData data = {}) = 0;
    /// Directly under the top one, which is about to be closed.
    virtual ShowSceneryOperation ShowUnder(const ScenerySettingId& sceneryId, SceneryData data = {}) = 0;

    // These end when they are done, refused or failed.
    virtual eng::Task<> Close(const ScenerySettingId& sceneryId, SceneryData data = {}) = 0;
    virtual eng::Task<> CloseTopScenery(SceneryData data = {}) = 0;
    /// Everything above it, and it too if it's included.
    virtual eng::Task<> CloseUntil(
        const ScenerySettingId& sceneryId, Included included, SceneryData data = {})
        = 0;
    /// What the back key does. False when it can't be done now.
    virtual bool TryRequestBack() = 0;

    virtual ScenerySettingId GetTopScenery() const = 0; // empty before the first one
    virtual ScreenView* GetTopScreen() const = 0;
    virtual std::vector<ScenerySettingId> GetSceneryStack() const = 0; // the way back, the top one last
    virtual bool IsTopSceneryReady() const = 0; // it has been shown, with its fades
    virtual bool IsProcessRunning() const = 0;
    virtual eng::DateTime GetLastSeenUtc(const ScenerySettingId& sceneryId) const = 0; // the smallest: never
    bool IsSceneryTopAndReady(const ScenerySettingId& sceneryId) const
    {
        return IsTopSceneryReady() && GetTopScenery() == sceneryId;
    }

    virtual void RegisterStateListener(ISceneryState& listener) = 0;
    virtual void UnregisterStateListener(ISceneryState& listener) = 0;
};

} // namespace Corvane
