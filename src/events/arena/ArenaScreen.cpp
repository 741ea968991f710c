#include "abilities/loot/ClaimedReward.h"
#include "battle/hud/StageHeroes.h"
#include "core/ui/ImageExtensions.h"
#include "engine/render/Palette.h"
#include "engine/text/PlayerFormat.h"
#include "engine/ui/Block.h"
#include "events/IEventeryService.h"
#include "events/arena/ArenaElementGroupWidget.h"
#include "events/arena/ArenaEventBehaviour.h"
#include "events/arena/ArenaService.h"
#include "events/eventery/EventData.h"
#include "events/leagues/LeaderboardsService.h"
#include "events/leagues/LeaguesService.h"
#include "framework/commands/ICommandService.h"
#include "inventory/IInventoryController.h"
#include "inventory/RewardLadder.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "shop/IShopService.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// What the day pays for so many battles.
class ArenaDayRewardWidget final : public ScreenWidget {
    DESCRIBED(ArenaDayRewardWidget, ScreenWidget)
    FIELD(eng::Handle<ItemSlotWidget>, m_Slot);
    FIELD(eng::Handle<TextHandler>, m_Count); // of battles
    FIELD(eng::Handle<eng::Object>, m_WaitingGroup);
    FIELD(eng::Handle<eng::Object>, m_TakenGroup);
    FIELD(eng::Handle<GuiButton>, m_Button);
    size_t m_Reward = 0;

public:
    void Show(size_t reward, const WinCountReward& setting, const ArenaService& arena)
    {
        m_Reward = reward;
        m_Slot->SetItem(setting.Reward);
        m_Count->SetText(std::to_string(setting.WinCount));
        const bool canClaim = arena.CanClaim(reward);
        m_WaitingGroup->setActive(canClaim);
        m_TakenGroup->setActive(!canClaim && arena.Data().DailyPlayedCount >= setting.WinCount);
        m_Button->SetListener({this, &ArenaDayRewardWidget::Claim});
        m_Button->object().setActive(canClaim);
    }

private:
    void Claim()
    {
        if (const auto reward = Service<ArenaService>().ClaimBigReward(m_Reward))
            ShowClaimed(Context(), *reward, object().position(), Uncounted::InNotice);
    }
};

/// Where the player stands, and the way into the next battle.
class ArenaScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ArenaScreen, SimpleScreen)
    FIELD(eng::AssetRef<eng::Object>, m_Stage); // the world behind it
    FIELD(eng::Handle<TextHandler>, m_Season);
    FIELD(eng::Handle<TextHandler>, m_Tickets);
    FIELD(eng::Handle<TimerWidget>, m_NextTicket);
    // --- the league
    FIELD(eng::Handle<eng::Image>, m_LeagueIcon);
    FIELD(eng::Handle<TextHandler>, m_LeagueName);
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress); // to the next tier
    FIELD(eng::Handle<TextHandler>, m_Score);
    FIELD(eng::Handle<eng::Object>, m_NextGroup); // not at the top
    FIELD(eng::Handle<eng::Image>, m_NextIcon);
    FIELD(eng::Handle<TextHandler>, m_NextScore);
    FIELD(eng::Handle<TextHandler>, m_Place); // on the board
    // --- the day
    FIELD(eng::Handle<TextHandler>, m_BattlesToday);
    FIELD(eng::Handle<ProgressBarWidget>, m_DayProgress);
    FIELD(eng::Handle<eng::Object>, m_DayContent);
    FIELD(eng::Handle<ArenaDayRewardWidget>, m_DayReward); // the first child of the content
    // --- the battle
    FIELD(std::vector<EventeryEventSettingId>, m_Events); // one for each of these buttons
    FIELD(std::vector<eng::Handle<GuiButton>>, m_EventButtons);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_ChosenGroups);
    FIELD(eng::Handle<ArenaElementGroupWidget>, m_Elements);
    FIELD(eng::Handle<eng::Object>, m_SpoilsContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_Spoils); // the first child of the content
    FIELD(eng::Handle<TextHandler>, m_Best);
    FIELD(eng::Handle<GuiButton>, m_FightButton);
    FIELD(eng::Handle<eng::Block>, m_FightFace); // dark without a ticket
    FIELD(eng::Handle<eng::Object>, m_PriceGroup); // these two take turns
    FIELD(eng::Handle<TimerWidget>, m_Wait);
    FIELD(eng::Handle<TextHandler>, m_Price); // in tickets
    FIELD(eng::Handle<GuiButton>, m_RulesButton);
    FIELD(eng::Handle<GuiButton>, m_SpoilsButton);
    FIELD(ScenerySettingId, m_SpoilsScenery); // of all leagues

    eng::Handle<eng::Object> m_OpenStage;
    size_t m_Chosen = 0;

    void Initialize(IContext&) override
    {
        m_FightButton->SetListener({this, &ArenaScreen::OnFight});
        m_RulesButton->SetListener({this, &ArenaScreen::OnRules});
        m_SpoilsButton->SetListener({this, &ArenaScreen::OnSpoils});
        m_EventButtons.at(0)->SetListener({this, &ArenaScreen::ChooseFirst});
        m_EventButtons.at(1)->SetListener({this, &ArenaScreen::ChooseSecond});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        auto& arena = Service<ArenaService>();
        const auto* asked = dataDelivery.Get<EventData>();
        const bool isForAny = dataDelivery.Has<EventGroupData>(); // the player only asked for the arena
        if (asked && (!isForAny || arena.GetChosenEvent().IsEmpty()))
            arena.ChooseEvent(asked->Event);
        if (const auto found = std::ranges::find(m_Events, arena.GetChosenEvent()); found != m_Events.end())
            m_Chosen = static_cast<size_t>(found - m_Events.begin());
        if (!m_OpenStage)
            m_OpenStage = &AddToWorld(*m_Stage);
        return m_OpenStage->get<StageHeroes>()->ShowLeader(Context());
    }
    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        Follow(Service<ArenaService>().Changed, {this, &ArenaScreen::Refresh});
        Follow(Service<ArenaService>().Changed, {this, &ArenaScreen::TellNews});
        Follow(Service<IEventeryService>().Changed, {this, &ArenaScreen::Refresh});
        Follow(InventoryMessages::ITEM_CHANGE, {this, &ArenaScreen::ShowTickets});
    }

    /// To who watches how a day, a week or a season ends.
    void TellNews()
    {
        Service<ICommandService>().ProcessShowEventAgain(
            Settings<ArenaSettings>().m_EventeryGroupSettingId->GroupSceneryId);
    }

    ArenaEventBehaviour* GetEvent() const
    {
        return Service<IEventeryService>().GetBehaviour<ArenaEventBehaviour>(m_Events.at(m_Chosen));
    }

    void Refresh()
    {
        if (!GetEvent())
            m_Chosen = 0; // the other one has ended
        ShowLeague();
        ShowTickets();
        ShowDay();
        ShowBattle();
    }

    void ShowLeague()
    {
        const auto& leagues = Service<LeaguesService>();
        const LeagueSetting::Place place = leagues.GetPlace();
        const LeagueSetting::Place next = leagues.Ladder().GetNextPlace(leagues.GetScore());
        const auto& time = Service<ITimeService>();
        m_Season->SetText(LocalizedTermId("ARENA_SEASON")
                .GetTranslationFormatted(
                    leagues.GetSeason(), time.GetLocalizedTime(leagues.GetSeasonEnd() - time.UtcNow())));
        eng::detach(LoadSprite(m_LeagueIcon, place.League->Icon));
        m_LeagueName->SetText(place.GetName());
        m_Score->SetText(
            LocalizedTermId("ARENA_SCORE").GetTranslationFormatted(eng::countForPlayer(leagues.GetScore())));
        m_NextGroup->setActive(next.Tier != nullptr);
        m_Progress->SetProgress(1);
        if (next.Tier) {
            eng::detach(LoadSprite(m_NextIcon, next.League->Icon));
            m_NextScore->SetText(eng::countForPlayer(next.Tier->MinScore));
            m_Progress->SetProgress(static_cast<float>(place.Tier->MinScore),
                static_cast<float>(next.Tier->MinScore), static_cast<float>(leagues.GetScore()));
        }
        const LeaderboardSettingId& board = Settings<ArenaSettings>().m_LeaderboardSettingId;
        const auto standings = Service<LeaderboardsService>().GetStandings(board);
        const auto player = std::ranges::find_if(standings, &LeagueParticipantData::IsPlayer);
        m_Place->SetText(
            LocalizedTermId("ARENA_PLACE").GetTranslationFormatted(player - standings.begin() + 1));
        const int wins = Service<LeaderboardsService>().GetBoard(board).WinCount;
        m_Best->SetText(LocalizedTermId("ARENA_BEST").GetTranslationFormatted(wins));
    }

    void ShowTickets()
    {
        const auto& arena = Service<ArenaService>();
        const int count = arena.GetTicketCount(), capacity = arena.GetCurrentCapacity();
        m_Tickets->SetText(eng::format("{0}<size=70%>/{1}</size>", count, capacity),
            eng::paletteColour(count > capacity ? "leaf-light" : "cream-light"));
        m_NextTicket->SetEndTime(arena.GetNextGenerationTime());
        const bool canPlay = arena.HasTicket();
        m_FightFace->setHue(canPlay ? "gold" : "night");
        m_PriceGroup->setActive(canPlay);
        m_Price->SetText(std::to_string(Settings<ArenaSettings>().Ticket.Count));
        m_Wait->object().setActive(!canPlay);
        m_Wait->SetEndTime(arena.GetNextGenerationTime());
    }

    void ShowDay()
    {
        const auto& arena = Service<ArenaService>();
        const std::vector<WinCountReward>& rewards = Settings<ArenaSettings>().WinCountRewards;
        const int played = arena.Data().DailyPlayedCount, all = rewards.empty() ? 0 : rewards.back().WinCount;
        m_BattlesToday->SetText(eng::format("{0}/{1}", std::min(played, all), all));
        const auto widgets
            = PopulateChildWidgets(*m_DayContent, *m_DayReward, rewards.size(), Widgets(), Surplus::Hide);
        RewardSteps steps;
        for (size_t i = 0; i < rewards.size(); ++i) {
            widgets[i]->Show(i, rewards[i], arena);
            steps.push_back({rewards[i].WinCount, {rewards[i].Reward}});
        }
        m_DayProgress->SetProgress(RewardLadder{steps}.Fill(played));
    }

    void ShowBattle()
    {
        for (size_t i = 0; i < m_Events.size(); ++i)
            m_ChosenGroups[i]->setActive(i == m_Chosen);
        const ArenaEventBehaviour* event = GetEvent();
        m_Elements->Show(m_Events[m_Chosen]);
        const RewardPreview spoils = event ? event->GetWinRewardsPreview() : RewardPreview();
        const auto slots
            = PopulateChildWidgets(*m_SpoilsContent, *m_Spoils, spoils.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i)
            slots[i]->SetPreview(spoils[i]);
    }

    void Choose(size_t event)
    {
        if (!Service<IEventeryService>().IsRunning(m_Events.at(event)))
            return Service<IFlyOverManager>().Hint(DescribeClosed(*m_Events[event]));
        m_Chosen = event;
        Service<ArenaService>().ChooseEvent(m_Events[event]);
        ShowBattle();
    }
    std::string DescribeClosed(const EventeryEventSetting& event) const
    {
        const auto& time = Service<ITimeService>();
        const eng::DateTime now = time.GetTime(event.TimeType);
        return LocalizedTermId("ARENA_OPENS")
            .GetTranslationFormatted(time.GetLocalizedTime(event.GetNextWindow(now, Context()).Start - now),
                event.m_CalendarDescription.GetTranslation());
    }
    void ChooseFirst() { Choose(0); }
    void ChooseSecond() { Choose(1); }

    void OnFight()
    {
        const ArenaEventBehaviour* event = GetEvent();
        if (event && event->CanPlay())
            eng::detach(Service<IEventeryService>().PlayBehaviour(m_Events[m_Chosen]));
        else
            Service<IShopService>().OpenShop(ShopVisit::For(Settings<ArenaSettings>().Ticket.Sid));
    }
    void OnSpoils() { Service<ISceneryService>().Show(m_SpoilsScenery, {EventData(m_Events[m_Chosen])}); }
    void OnRules()
    {
        Service<ISceneryService>().Show(Settings<GameScenerySettingCollection>().InfoScreen,
            {InfoScreenData(LocalizedTermId("ARENA_RULES_INFO"))});
    }
};

} // namespace Corvane
