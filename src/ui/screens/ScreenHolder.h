#pragma once

#include "core/Lifecycle.h"
#include "framework/IActivate.h"
#include "ui/screens/IScreenTransparency.h"
#include "ui/screens/ScreenItem.h"

namespace Corvane {

class IPerformanceService;

/// The screens of one scene. It is told which of them should be open, the top one last, and finds out itself
/// what to load, show and hide: the top one is what players use; below it, only what shows through is
/// visible. The sceneries decide what is open, one change after the other; everybody else asks.
class ScreenHolder : public eng::Component, public IActivate, public IUpdateable {
    DESCRIBED(ScreenHolder, eng::Component)
protected:
    FIELD(eng::Handle<eng::Object>, m_ScreenRootTransform); // screens are created below it
    FIELD(eng::Handle<eng::Object>, m_InputBlocker); // an invisible curtain above them
    FIELD(eng::Handle<eng::Object>, m_ShowIfNoScreen); // may be none

public:
    void SetUp(IContext& sceneContext, std::unique_ptr<IScreenLoader> screenLoader,
        IPerformanceService* performance);
    void TearDown();

    // --- asking
    ScreenView* GetTopOnStack() const;
    ScreenSettingID GetTopOnStackId() const; // empty without a screen
    bool IsOnTop(const ScreenSettingID& id) const
    {
        return !m_ScreenStack.empty() && GetTopOnStackId() == id;
    }
    bool IsOnStack(const ScreenSettingID& id) const;
    eng::Object& GetTransform() const { return *m_ScreenRootTransform; }

    std::shared_ptr<ScreenItem> GetItem(const ScreenSettingID& id, int copy = 0); // opened or not
    eng::Task<bool> CanClose(const SceneryVisit& visit); // its screen may refuse

    // --- opening and closing
    eng::Task<> CacheScreens(std::vector<ScreenSettingID> ids); // loads screens for later
    /// Loads and sets up what will be seen of these. Nothing is shown or hidden yet, so that it may fail.
    eng::Task<> Prepare(std::vector<OpenScreen> open);
    /// Shows what was prepared, and closes all others: what comes fades in, a top screen that leaves fades
    /// away.
    eng::Task<> Open(std::vector<OpenScreen> open);
    /// While another scene is shown: nothing is visible, but these stay open.
    void Rest(const std::vector<OpenScreen>& open);
    void ScreenWillChange(); // tells the top screen
    void ShowAnew(); // everything that is visible: texts that it has put together follow a new language

    void RegisterTransparency(IScreenTransparency& receiver); // told the present state at once
    void UnloadUnusedScreens();
    void SetBlockingStatus(bool blocking);

    // --- by the scene
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery) override;
    void Activate() override;
    void DeActivate() override;
    void OnUpdate(float time) override;

private:
    using Item = std::shared_ptr<ScreenItem>;

    bool IsOnStack(const ScreenItem& item) const;
    Item Top() const { return m_ScreenStack.empty() ? nullptr : m_ScreenStack.back(); }

    struct Going {
        Item Screen;
        ScreenItem::Visit Visit;
        int PositionFromTop;
    };
    std::vector<Going> Replace(const std::vector<OpenScreen>& open);
    std::vector<Item> Seen() const;
    eng::Task<> Fade(Item oldTop, std::vector<Going> going);
    void Close(const Going& screen);
    void TellTransparency(bool transparent);
    void UnloadIfNotKept(ScreenItem& item);
    void Unload(ScreenItem& item);

    IContext* m_Context = nullptr;
    std::unique_ptr<IScreenLoader> m_ScreenLoader;
    IPerformanceService* m_PerformanceService = nullptr;
    std::vector<Item> m_Items; // all that were asked for
    std::vector<Item> m_ScreenStack; // the open ones, the top one last

    std::vector<IScreenTransparency*> m_TransparencyReceivers;
    bool m_TransparentStack = true;
};

} // namespace Corvane
