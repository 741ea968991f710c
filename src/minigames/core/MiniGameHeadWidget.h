#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "minigames/core/BaseMiniGameBehaviour.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// A chest on the bar of a minigame.
class MiniGameChestWidget final : public ScreenWidget {
    DESCRIBED(MiniGameChestWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<ItemSlotWidget>, m_Chest);
    FIELD(eng::Handle<TextHandler>, m_Goal);
    FIELD(eng::Handle<eng::Object>, m_Ready);
    FIELD(eng::Handle<eng::Object>, m_Claimed);
    FIELD(eng::Handle<eng::Object>, m_VipOnly); // shown while the player lacks the pass for it

public:
    void Show(const BaseMiniGameBehaviour& game, size_t index);
    eng::Notice<size_t> Clicked;

private:
    void created() override { m_Button->SetListener({this, &MiniGameChestWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(m_Index); }

    size_t m_Index = 0;
};

/// The upper part of every minigame's screen: its name and time, the tickets, and the way to the next chest.
class MiniGameHeadWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(MiniGameHeadWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_GameNameText);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Image>, m_TicketIcon);
    FIELD(eng::Handle<eng::Image>, m_PriceIcon); // the same on the game's button, if it has one
    FIELD(eng::Handle<TextHandler>, m_TicketCount);
    FIELD(eng::Handle<TextHandler>, m_PriceText); // of a move; may be none
    FIELD(eng::Handle<GuiButton>, m_MarketButton);
    FIELD(eng::Handle<eng::Object>, m_MarketNotifyGroup); // a free ticket waits there
    FIELD(ScenerySettingId, m_MarketScenery);
    FIELD(ScenerySettingId, m_VipScenery); // opened by a chest that waits for a pass
    FIELD(LocalizedTermId, m_VipText); // told of such a chest before it is earned
    FIELD(eng::Handle<TextHandler>, m_CurrencyCount); // wins, or points
    FIELD(eng::Handle<GuiButton>, m_PrizesButton);
    FIELD(ScenerySettingId, m_PrizesScenery); // tells of all chests
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar);
    FIELD(std::vector<eng::Handle<MiniGameChestWidget>>, m_BigRewardSlotWidgets); // room for some of them

public:
    void SetGame(const EventeryEventSettingId& event);
    /// What is saved. Screens call it once they have shown how it came to be.
    void UpdateProgress();
    void ShowTickets(int tickets);
    void SetPrice(int tickets) { m_Price = tickets; } // of a move, from the next call of the others on
    void OpenMarket();

private:
    void Initialize(IContext& context) override;
    void OpenPrizes();
    void Claim(size_t chest);
    size_t FirstChest(const BaseMiniGameBehaviour& game) const; // on the bar
    BaseMiniGameBehaviour* Game() const; // none: it's over

    EventeryEventSettingId m_Event;
    int m_Price = 1;
};

} // namespace Corvane
