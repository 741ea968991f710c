/*
 * Shows the stages of one empire event, as a short stair on its main screen and as a full list on
 * a second one. Both find the running event through the eventery service, by the id that EventData
 * brings, and let the same level widget draw each stage. The win count doubles as the index of the
 * next stage, which decides what is dimmed, centred, priced and played. The main screen loads the
 * event's scene before it shows, then redraws on messages from the service and the inventory, and
 * closes when the event is gone or won.
 */
#include "cards/IGameAttributeProviderService.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "core/Lifecycle.h"
#include "core/ui/ImageExtensions.h"
#include "engine/assets/Asset.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Group.h"
#include "engine/ui/ScrollView.h"
#include "events/IEventeryService.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventData.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "shop/IShopService.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// A stage of the ladder: how hard it is, what it costs and what it brings.
class EmpireEventLevelWidget final : public ScreenWidget {
    DESCRIBED(EmpireEventLevelWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_LevelIndexText);
    FIELD(eng::Handle<eng::Block>, m_Medal); // in the colour of its kind
    FIELD(std::string, m_Hue) = "stone"; // of an ordinary one
    FIELD(eng::Handle<eng::Object>, m_BossGroup); // in place of the number
    FIELD(eng::Handle<TextHandler>, m_PowerLevel);
    FIELD(
        LocalizedTermId, m_PowerText); // {0}: the power that it asks for, {1}: the player's; none: only that
    FIELD(eng::Handle<TextHandler>, m_WeaponDamage); // the player's: the power counts no weapon. May be none
    FIELD(LocalizedTermId, m_WeaponText); // {0}: its damage a second
    FIELD(eng::Handle<TextHandler>, m_Cost);
    FIELD(eng::Handle<eng::Image>, m_CurrencyImage);
    FIELD(eng::Handle<eng::Object>, m_RewardsGroup);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlot); // the first child of the rewards

public:
    // Can be called again for another stage, as the stair does when the player moves up, so each
    // call sets every part anew. The stage counts from 0 and must exist in both the setting and
    // the power levels.
    void Show(int stage, const EmpireEventBehaviour& event)
    {
        const EmpireEventSetting& setting = event.Setting();
        const EEmpireEventStageType type = setting.GetStage(stage).StageType;
        const bool isBoss = type == EEmpireEventStageType::Boss;
        // Stage 0 is shown as 1. A boss gets an empty text, as its own group takes the number's
        // place.
        m_LevelIndexText->SetText(isBoss ? "" : std::to_string(stage + 1));
        m_BossGroup->setActive(isBoss);
        m_Medal->setHue(isBoss                             ? "plum"
                : type == EEmpireEventStageType::Difficult ? "coral"
                : type == EEmpireEventStageType::Bonus     ? "gold"
                                                           : m_Hue);
        // The power levels come as one list for all stages; at() throws if the list is shorter
        // than the ladder.
        const std::string asked
            = FlyOverDamageFormatter::Format(event.GetPowerLevels().at(static_cast<size_t>(stage)));
        const std::string has = FlyOverDamageFormatter::Format(
            Service<IGameAttributeProviderService>().GetPlayerCharacterPower());
        // Without a term the label holds just the asked power, and the player's own is left out.
        m_PowerLevel->SetText(
            m_PowerText.HasValidTermId() ? m_PowerText.GetTranslationFormatted(asked, has) : asked);
        // The text is optional in the layout, so a widget without it skips the damage altogether.
        // The damage is rounded to a whole number before it is formatted.
        if (m_WeaponDamage)
            m_WeaponDamage->SetText(m_WeaponText.GetTranslationFormatted(
                FlyOverDamageFormatter::Format(eng::nearest(Service<IUpgradeAdvisor>().GetWeaponDamage()))));
        const InventoryItemCreateData cost = setting.GetEntranceCost(stage);
        m_Cost->SetText(std::to_string(cost.Count));
        eng::detach(LoadSprite(m_CurrencyImage, cost.Sid->ItemIcon()));

        // Fixed rewards and previews of chance share one row of slots. With 2 rewards and 3
        // previews there are 5 slots: 0 and 1 take the rewards, 2 to 4 the previews.
        const auto [rewards, previews] = event.GetRewardsWithPreviews(stage);
        // Slots left over from a stage with more rewards are hidden, not kept with their old
        // items.
        const auto slots = PopulateChildWidgets(
            *m_RewardsGroup, *m_RewardSlot, rewards.size() + previews.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rewards.size(); ++i)
            slots[i]->SetItem(rewards[i]);
        for (size_t i = 0; i < previews.size(); ++i)
            slots[rewards.size() + i]->SetPreview(previews[i]);
    }
};

/// The whole ladder of a place, with its end on top. It opens at the next stage.
class EmpireLadderScreen final : public SimpleScreen {
    DESCRIBED(EmpireLadderScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_Scroll);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<EmpireEventLevelWidget>, m_Stage); // the first child of the content
    FIELD(float, m_WonAlpha) = 0.5f;
    std::vector<EmpireEventLevelWidget*> m_Stages; // the last one first
    int m_Next = 0;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        // The event may have ended by the time the ladder opens. A null behaviour then counts as
        // no stages, and the loop below, which uses the pointer, doesn't run.
        const auto* event = Service<IEventeryService>().GetBehaviour<EmpireEventBehaviour>(
            dataDelivery.Require<EventData>()->Event);
        const int count = event ? event->Setting().GetStageCount() : 0;
        m_Next = event ? event->GetWinCount() : 0;
        m_Stages = PopulateChildWidgets(
            *m_Content, *m_Stage, static_cast<size_t>(count), Widgets(), Surplus::Hide);
        for (int i = 0; i < count; ++i) {
            // The widgets run from top to bottom, the stages from bottom to top. Of 5 stages,
            // stage 0 goes into widget 4 and stage 4 into widget 0.
            EmpireEventLevelWidget& stage = *m_Stages[static_cast<size_t>(count - 1 - i)];
            stage.Show(i, *event);
            // The full alpha is set as well, since a widget that is used again may still be
            // dimmed.
            stage.object().getOrAdd<eng::Group>().setAlpha(i < m_Next ? m_WonAlpha : 1);
        }
        return eng::finished();
    }
    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        // Scrolls only on arrival, so that coming back from a screen above leaves the player's own
        // scroll position alone.
        if (!HasJustCome())
            return;
        // The stages were filled in just before, so the content is laid out at once; the centring
        // below would otherwise measure old positions.
        eng::Canvases::current().layoutNow(m_Scroll->content());
        // Turns the stage into its widget as in the setup: with 5 stages and 1 won, widget 3 is
        // centred. When all are won there is no next stage, and the scroll stays as it is.
        if (const size_t next = static_cast<size_t>(m_Next); next < m_Stages.size())
            m_Scroll->setNormalisedPosition(m_Scroll->positionCentredOn(
                eng::Rectangle::require(m_Stages[m_Stages.size() - 1 - next]->object())));
    }
};

/// A place of the empire: its ladder is a stair, with the next battle at its foot.
class EmpireEventScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(EmpireEventScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Block>, m_RarityFace);
    FIELD(eng::Handle<TextHandler>, m_Rarity);
    FIELD(eng::Handle<TimerWidget>, m_Timer);
    FIELD(eng::Handle<EmpireEventLevelWidget>, m_Next);
    FIELD(std::vector<eng::Handle<EmpireEventLevelWidget>>, m_Steps); // after it, the lowest one first
    FIELD(eng::Handle<eng::Object>, m_Gap); // below the top step, where it leaves out others
    FIELD(eng::Handle<TextHandler>, m_WonText);
    FIELD(LocalizedTermId, m_WonTerm); // {0} of {1}
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(eng::Handle<GuiButton>, m_LadderButton); // all stages
    FIELD(ScenerySettingId, m_LadderScenery);
    FIELD(eng::Handle<GuiButton>, m_PlayButton);
    FIELD(eng::Handle<TextHandler>, m_Price);
    FIELD(eng::Colour, m_HasCurrencyColor) = eng::rgb(0xFFFBF0);
    FIELD(eng::Colour, m_MissingCurrencyColor) = eng::rgb(0xFF9B85);

    EventeryEventSettingId m_Event;
    EventeryEventSettingId m_ShownScene; // whose scene is open
    eng::Handle<eng::Object> m_OpenScene;

    void Initialize(IContext&) override
    {
        m_PlayButton->SetListener({this, &EmpireEventScreen::OnPlay});
        m_LadderButton->SetListener({this, &EmpireEventScreen::OnLadder});
    }
    void OnLadder() { Service<ISceneryService>().Show(m_LadderScenery, {EventData(m_Event)}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        // Without EventData the screen keeps the event it had.
        if (const auto* asked = dataDelivery.Get<EventData>())
            m_Event = asked->Event;
        return LoadScene();
    }
    eng::Task<> LoadScene()
    {
        // The scene of the same event is used again, without loading it twice.
        if (m_OpenScene && m_ShownScene == m_Event)
            co_return;
        // Ties the load to this screen's life, so that the code after the wait doesn't go on with
        // a screen that is gone.
        const eng::CancelToken life = eng::life(*this);
        // A copy, because m_Event may be set to another event during the wait. What is noted as
        // shown must be the event whose scene was loaded.
        const EventeryEventSettingId event = m_Event;
        const auto& setting = dynamic_cast<const EmpireEventSetting&>(*event);
        const auto scene = co_await eng::load<eng::Object>(setting.m_Scene, life);
        // The old scene goes only once the new one is loaded, so the wait doesn't leave the screen
        // without one. The handle is emptied before the object is destroyed.
        eng::destroy(std::exchange(m_OpenScene, nullptr));
        m_OpenScene = &AddToWorld(*scene);
        m_ShownScene = event;
    }
    void OnShow(bool) override
    {
        Follow(Service<IEventeryService>().Changed, {this, &EmpireEventScreen::Refresh});
        Follow(InventoryMessages::ITEM_CHANGE, {this, &EmpireEventScreen::ShowPrice});
        if (EmpireEventBehaviour* event = Running())
            event->MarkAsOpened();
    }

    // Looked up at each use instead of being kept, since the event can end while the screen is
    // open. Null means that it no longer runs.
    EmpireEventBehaviour* Running() const
    {
        return Service<IEventeryService>().GetBehaviour<EmpireEventBehaviour>(m_Event);
    }

    void Refresh()
    {
        const EmpireEventBehaviour* event = Running();
        // Past this check there is at least one stage and the win count is a valid index.
        // ShowLadder needs both, for its division and for the next stage.
        if (!event || event->IsEventFinished()) {
            eng::detach(
                Service<ISceneryService>().Close(Settings<EmpireEventsCommonSetting>().m_MainScenery));
            return;
        }
        const EmpireEventSetting& setting = event->Setting();
        m_Name->SetText(setting.m_EventName.GetTranslation());
        m_RarityFace->setHue(setting.m_RaritySettingId->Hue);
        m_Rarity->SetText(setting.m_RaritySettingId->RarityName.GetTranslation());
        m_Timer->SetEndTime(event->GetEndDateLocal());
        ShowLadder(*event);
        ShowPrice();
    }

    // With 10 stages, 3 steps and 2 wins, the next stage is 2, the steps show 3, 4 and 9, and the
    // gap is on because 5 < 9. With 6 wins they show 7, 8 and 9 without a gap.
    void ShowLadder(const EmpireEventBehaviour& event)
    {
        const int next = event.GetWinCount(), count = event.Setting().GetStageCount();
        m_WonText->SetText(m_WonTerm.GetTranslationFormatted(next, count));
        m_Progress->SetProgress(static_cast<float>(next) / static_cast<float>(count));
        m_Next->Show(next, event);
        const int steps = static_cast<int>(m_Steps.size());
        m_Gap->setActive(next + steps < count - 1);
        for (int i = 0; i < steps; ++i) {
            const bool isTop = i == steps - 1; // shows where the ladder leads
            // The top step jumps to the last stage. Near the end next + steps is past it: with 7
            // of 10 won it gives 10, which is no stage, so the step is hidden instead of showing
            // stage 9 twice.
            const int stage = isTop ? std::max(next + steps, count - 1) : next + 1 + i;
            m_Steps[static_cast<size_t>(i)]->object().setActive(stage < count);
            if (stage < count)
                m_Steps[static_cast<size_t>(i)]->Show(stage, event);
        }
    }

    bool CanPay(const EmpireEventBehaviour& event) const
    {
        return Service<IInventoryController>().HasEnoughItems(
            {event.Setting().GetEntranceCost(event.GetWinCount())});
    }
    // Also runs alone when an item changes, so the colour follows the inventory without redrawing
    // the ladder.
    void ShowPrice()
    {
        if (const EmpireEventBehaviour* event = Running())
            m_Price->SetColor(CanPay(*event) ? m_HasCurrencyColor : m_MissingCurrencyColor);
    }
    void OnPlay()
    {
        const EmpireEventBehaviour* event = Running();
        // Checked again at the click, whatever colour the price has. The button stays active
        // without enough items, so that it can lead to the shop.
        if (event && CanPay(*event))
            eng::detach(Service<IEventeryService>().PlayBehaviour(m_Event));
        else
            Service<IShopService>().OpenShop(ShopVisit::For(Settings<ItemSettingsCollection>().EnergyID));
    }
};

} // namespace Corvane
