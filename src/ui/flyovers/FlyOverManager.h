/*
 * Holds the state behind the short messages. Calls come from three sides: the context sets up and
 * tears down, users of the service show and end texts, and the scenery service reports page
 * changes. Initialize has to come first, because the other methods use the kinds, the pool and the
 * layers without checking them.
 */
#pragma once

#include "core/Lifecycle.h"
#include "core/pools/ObjectCache.h"
#include "engine/assets/Asset.h"
#include "framework/IServiceProvider.h"
#include "ui/flyovers/FlyOverObject.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

class FlyOverSettingCollection;
class ScreenHolder;

/// Stands in a scene with screens, whose canvas shows the texts.
class FlyOverManager final : public eng::Component,
                             public IFlyOverManager,
                             public IInitializeWithContext,
                             public ISceneInstaller,
                             private ISceneryState {
    DESCRIBED(FlyOverManager, eng::Component)
    FIELD(float, m_HintsBelowTop) = 130; // canvas units: over no button, and below what the scene shows there

    void Initialize(IContext& context) override;
    void DeInitialize() override;
    // Handled like a closing page: which pages are involved doesn't matter, only how old the hint
    // is.
    void OnSceneryChange(const ScenerySettingId& from, const ScenerySettingId& to) override
    {
        OnSceneryClose(from, to);
    }
    void OnSceneryClose(const ScenerySettingId&, const ScenerySettingId&) override;

    eng::Task<> ShowInUI(
        FlyOverSettingId kind, std::string text, eng::Vec3 worldPosition, FlyOverLook look) override;
    eng::Task<> ShowInUI(
        FlyOverSettingId kind, std::string text, eng::Vec2 uiPosition, FlyOverLook look) override;
    eng::Task<> ShowMessageInUI(std::string text, eng::Vec3 worldPosition) override;
    void Hint(std::string text) override;
    void EndHint() override;
    eng::Task<> AllocateCache() override;
    void Clear(Cache cache) override;

    eng::Task<> Allocate(FlyOverSettingId kind);
    eng::Object& Layer(const char* name);
    void End(const FlyOverSettingId& kind); // all that show; none: of every kind

    class Pool final : public ObjectCache<FlyOverSettingId, FlyOverObject> {
    public:
        Pool() { Initialize("FlyOverCache"); }

    private:
        // Nothing to do here: ShowInUI sets parent, scale and place at each use, and Play sets
        // text and colour.
        void OnNewInstance(const FlyOverSettingId&, FlyOverObject&) override { }
    };
    const FlyOverSettingCollection* m_Kinds = nullptr;
    std::unique_ptr<Pool> m_Pool;
    // Held until Clear is called with Free.
    std::vector<eng::Asset<FlyOverObject>> m_Templates;
    // Emptied by Clear with Free, so that AllocateCache can load again.
    eng::Task<> m_Filling; // once it was asked for
    bool m_CacheInitialized = false;

    // The kind is kept with the object because the pool needs it for the return and End selects by
    // it.
    struct Shown {
        FlyOverSettingId Kind;
        eng::Handle<FlyOverObject> Object;
    };
    // Whoever takes an entry out also returns its object, so that happens once per showing.
    std::vector<Shown> m_Used;
    // Set by Hint alone; OnSceneryClose reads the hint's age from it.
    double m_HintCame = 0; // real time
    ISceneryService* m_Sceneries = nullptr;
    eng::Handle<ScreenHolder> m_Screens;
    eng::Handle<eng::Object> m_BehindUI, m_InFront;
};

} // namespace Corvane
