#pragma once

#include "engine/assets/Asset.h"
#include "engine/motion/Tween.h"
#include "events/eventery/EventData.h"
#include "minigames/core/MiniGameHeadWidget.h"
#include "minigames/core/MiniGamesService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// What the screens of all minigames have in common. The game is one of the running events; when that ends,
/// the screen closes.
///
/// A move is played in two steps: the game makes it, which is saved at once; then the screen shows it, and
/// any tap takes that to its end.
class MiniGameBaseScreen : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(MiniGameBaseScreen, SimpleScreen)
protected:
    FIELD(eng::AssetRef<eng::Object>, m_Model); // stands behind it while it is open; some games have none
    FIELD(eng::Handle<MiniGameHeadWidget>, m_Head);
    FIELD(eng::Handle<GuiButton>, m_QuestButton);
    FIELD(eng::Handle<eng::Object>, m_QuestNotifyGroup);
    FIELD(eng::Handle<TextHandler>, m_QuestNotifyCount);
    FIELD(ScenerySettingId, m_QuestScenery);
    FIELD(eng::Handle<GuiButton>, m_InfoButton);
    FIELD(ScenerySettingId, m_InfoScenery);
    FIELD(eng::Handle<GuiButton>, m_SkipButton); // covers everything while a move is shown
    FIELD(eng::Handle<ItemSlotWidget>, m_Prize); // rises from where something was won
    FIELD(eng::Handle<TextHandler>, m_PrizeRarity); // above it
    FIELD(eng::Handle<TextHandler>, m_BigWord); // the one word of a big win

    void Initialize(IContext& context) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void OnShow(bool isOnTop) override;
    void OnUpdate(float time, bool isTopScreen) override;

    virtual BaseMiniGameBehaviour* Game() const = 0; // none: it's over
    virtual void ShowBoard() = 0; // as it is saved, without any motion
    virtual void OnComeToTop() { m_Head->UpdateProgress(); } // at first, and from each screen above it

    const EventeryEventSettingId& Event() const { return m_Event; }
    template <class T> eng::Handle<T> Model() const // none: the screen is closed
    {
        return m_OpenModel ? m_OpenModel->get<T>() : nullptr;
    }

    bool IsOnTop() const { return m_IsOnTop; }
    static void PutAt(eng::Object& element, eng::Vec2 pixel); // over what stands behind the screen

    // --- for showing a move
    bool IsPlaying() const { return m_IsPlaying; }
    /// Holds while a move is shown: keep it in that function.
    [[nodiscard]] eng::Subscription StartPlaying();
    eng::Task<> Play(eng::Tween motion); // until it ends, or somebody taps
    eng::Task<> Pause(double seconds);
    virtual void OnSkip(); // somebody taps
    bool IsSkipped() const { return m_IsSkipped; }
    /// From a place in the world. An empty rarity isn't told.
    void ShowPrize(const InventoryItemCreateData& prize, eng::Vec3 from, const RaritySettingId& rarity = {});
    void ShowBigWord(const char* term);
    eng::Task<> EndMove(); // shows how far it has brought the player, then opens won chests

private:
    void StopPlaying();
    void OpenQuests();
    void OpenInfo();
    void ShowQuestNews();

    EventeryEventSettingId m_Event;
    eng::Handle<eng::Object> m_OpenModel;
    eng::Tween m_Motion; // what a tap takes to its end
    eng::Subscription m_BackBlock;
    bool m_IsPlaying = false, m_IsSkipped = false, m_IsClosing = false, m_IsOnTop = false;
};

/// One that knows its game.
template <class Behaviour> class MiniGameScreen : public MiniGameBaseScreen {
    DESCRIBED_TEMPLATE(MiniGameScreen, MiniGameBaseScreen)
protected:
    Behaviour* Game() const final { return Service<MiniGamesService>().template Find<Behaviour>(Event()); }
};

} // namespace Corvane
