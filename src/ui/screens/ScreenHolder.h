#pragma once

#include "core/Lifecycle.h"
#include "engine/tasks/Promise.h"
#include "framework/IActivate.h"
#include "ui/screens/IScreenTransparency.h"
#include "ui/screens/ScreenItem.h"

#include <deque>

namespace Corvane {

class IPerformanceService;

/// The screens of one scene. It keeps those that were asked for and a stack of those that are open: the top
/// one is what players use; below it, only what shows through is visible. Sceneries decide what is opened and
/// closed; everybody else asks.
class ScreenHolder : public eng::Component, public IActivate, public IUpdateable {
    DESCRIBED(ScreenHolder, eng::Component)
protected:
    FIELD(eng::Handle<eng::Object>, m_ScreenRootTransform); // screens are created below it
    FIELD(
        eng::Handle<eng::Object>, m_InputBlocker); // an invisible curtain above them; input is blocked by it
    FIELD(eng::Handle<eng::Object>, m_ShowIfNoScreen); // may be none

public:
    void SetUp(IContext& sceneContext, std::unique_ptr<IScreenLoader> screenLoader,
        IPerformanceService* performance);
    void TearDown();

    // --- asking
    ScreenView* GetTopOnStack() const;
    std::shared_ptr<ScreenItem> GetTopItem() const { return Top(); } // none without a screen
    ScreenSettingID GetTopOnStackId() const; // empty without a screen
    bool IsOnTop(const ScreenSettingID& id) const
    {
        return !m_ScreenStack.empty() && GetTopOnStackId() == id;
    }
    bool IsOnStack(const ScreenSettingID& id) const { return PositionOf(id) >= 0; }
    eng::Object& GetTransform() const { return *m_ScreenRootTransform; }

    // --- opening
    eng::Task<> InitializeScreen(ScreenSettingID id); // loads a screen that is about to be shown
    eng::Task<> CacheScreens(std::vector<ScreenSettingID> ids); // loads screens for later
    eng::Task<> PrepareToShow(ScreenSettingID id, const DependencyLocator& dataDelivery);
    enum class At { Top, UnderTop };
    std::shared_ptr<ScreenItem> Show(const ScreenSettingID& id, At at);
    eng::Task<std::shared_ptr<ScreenItem>> ShowAsync(ScreenSettingID id, At at); // with its fade-in

    // --- closing, one request after the other; the task ends with the request, done or refused
    enum class Closing {
        Normal, // the screen may refuse, and fades out
        Fast,
    };
    eng::Task<bool> CanClose(ScreenSettingID id);
    eng::Task<> Close(ScreenSettingID id, Closing closing);
    eng::Task<> CloseUntil(ScreenSettingID id, Closing closing); // everything above it
    /// Hides a screen that stays open further down.
    void MoveScreen(const ScreenSettingID& id, int positionFromTop);
    void ScreenWillChange(); // tells the top screen

    // --- while another scene is shown
    void HideTopScreen();
    void ShowStackInstant();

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
    enum class AfterClose { Remove, StayOnStack };
    enum class Reveal { UnderTop, Always }; // when the new top screen is shown

    void RequireSettings(const ScreenSettingID& id, std::string_view request) const;
    Item GetScreenItem(const ScreenSettingID& id);
    int PositionOf(const ScreenSettingID& id) const; // in the stack, from its bottom; -1: not there
    int FromTop(int position) const { return static_cast<int>(m_ScreenStack.size()) - 1 - position; }
    Item Top() const { return m_ScreenStack.empty() ? nullptr : m_ScreenStack.back(); }

    Item BeginShow(const ScreenSettingID& id, At at);
    void WarnCovered(bool showsThrough);
    void FadeCovered();
    void ShowWhatShows();
    void TellTransparency();

    eng::Task<> Queue(std::function<eng::Task<>()> request);
    eng::Task<> RunRequests();
    eng::Task<> CloseNow(ScreenSettingID id, Closing closing);
    eng::Task<> CloseUntilNow(ScreenSettingID id, Closing closing);
    eng::Task<> CloseOne(int position, Closing closing, Reveal reveal, AfterClose after);
    void UnloadOnWeakDevices(ScreenItem& item);
    void Unload(ScreenItem& item);

    IContext* m_Context = nullptr;
    std::unique_ptr<IScreenLoader> m_ScreenLoader;
    IPerformanceService* m_PerformanceService = nullptr;
    std::vector<Item> m_Items; // all that were asked for
    std::vector<Item> m_ScreenStack; // the open ones, the top one last

    struct Request {
        std::function<eng::Task<>()> Work;
        eng::Promise<> Done;
    };
    std::deque<Request> m_Requests;
    bool m_ProcessIsRunning = false;

    std::vector<IScreenTransparency*> m_TransparencyReceivers;
    bool m_TransparentStack = true;
};

} // namespace Corvane
