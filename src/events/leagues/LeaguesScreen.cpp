#include "abilities/loot/ChestSetting.h"
#include "core/RomanString.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/motion/Tweens.h"
#include "engine/text/PlayerFormat.h"
#include "engine/ui/Block.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One rung of the ladder: the head of a league, or one of its tiers.
class LeagueRowWidget final : public ScreenWidget {
    DESCRIBED(LeagueRowWidget, ScreenWidget)
    // --- the head
    FIELD(eng::Handle<eng::Object>, m_HeadGroup);
    FIELD(eng::Handle<eng::Block>, m_HeadFace);
    FIELD(eng::Handle<eng::Image>, m_LeagueIcon);
    FIELD(eng::Handle<TextHandler>, m_LeagueName);
    // --- a tier
    FIELD(eng::Handle<eng::Object>, m_TierGroup);
    FIELD(eng::Handle<eng::Block>, m_TierFace);
    FIELD(eng::Handle<TextHandler>, m_Number);
    FIELD(eng::Handle<TextHandler>, m_Score);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards); // of a season
    FIELD(eng::Handle<eng::Object>, m_ChestGroup);
    FIELD(eng::Handle<ItemSlotWidget>, m_Chest); // for getting there
    FIELD(eng::Handle<eng::Object>, m_ChestTakenGroup);
    FIELD(eng::Handle<eng::Object>, m_PlayerGroup); // on the player's own

public:
    void ShowHead(const LeaderboardLeague& league)
    {
        m_HeadGroup->setActive(true);
        m_TierGroup->setActive(false);
        m_HeadFace->setHue(league.Hue);
        eng::detach(LoadSprite(m_LeagueIcon, league.Icon));
        m_LeagueName->SetText(league.LeagueName.GetTranslation());
    }

    void ShowTier(const LeagueSetting::Place& tier, int playerRank, int playerScore)
    {
        const bool isOwn = tier.Rank == playerRank, isReached = tier.Rank <= playerRank;
        m_HeadGroup->setActive(false);
        m_TierGroup->setActive(true);
        m_TierFace->setHue(isOwn ? "gold" : isReached ? "cream" : "night");
        const eng::Colour text = eng::rgb(isReached ? 0x2A1A3E : 0xFFFBF0);
        m_Number->SetText(ToRomanString(static_cast<int>(tier.League->Tiers.size()) - tier.TierIndex), text);
        m_Score->SetText(eng::countForPlayer(isOwn ? playerScore : tier.Tier->MinScore), text);
        m_Rewards->LoadRewards(tier.Tier->SeasonalRewards);
        const ChestSettingId& chest = tier.Tier->TierCompleteChest;
        m_ChestGroup->setActive(chest.IsValid());
        if (chest.IsValid())
            m_Chest->SetItem(ItemSettingsID(chest.GetGuid()));
        m_ChestTakenGroup->setActive(isReached);
        m_PlayerGroup->setActive(isOwn);
        eng::tween::kill(*m_PlayerGroup);
        m_PlayerGroup->setLocalPosition(m_PlayerPlace);
    }

    /// From the row below, rung by rung.
    void Climb()
    {
        constexpr int Rungs = 2;
        constexpr double Seconds = 0.6;
        const eng::Vec3 step(0, eng::Rectangle::require(object()).size().y / Rungs, 0);
        m_PlayerGroup->setLocalPosition(m_PlayerPlace - step * static_cast<float>(Rungs));
        const eng::Sequence climb = eng::tween::sequence();
        for (int rung = 1; rung <= Rungs; ++rung)
            climb.append(eng::tween::moveLocal(
                *m_PlayerGroup, m_PlayerPlace - step * static_cast<float>(Rungs - rung), Seconds / Rungs)
                    .ease(eng::Ease::OutBack));
    }

private:
    void created() override { m_PlayerPlace = m_PlayerGroup->localPosition(); }
    eng::Vec3 m_PlayerPlace;
};

/// The whole ladder, the highest league on top, and what the running season will pay.
class LeaguesScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(LeaguesScreen, SimpleScreen)
    FIELD(eng::Handle<GuiButton>, m_InfoButton);
    FIELD(eng::Handle<TextHandler>, m_Season);
    FIELD(eng::Handle<eng::ScrollView>, m_Scroll);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<LeagueRowWidget>, m_Row); // the first child of the content
    FIELD(eng::Handle<TimerWidget>, m_Left);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards);
    eng::DateTime m_End; // of the season that is shown

    void Initialize(IContext&) override { m_InfoButton->SetListener({this, &LeaguesScreen::OpenInfo}); }
    void OpenInfo()
    {
        Service<ISceneryService>().Show(Settings<GameScenerySettingCollection>().InfoScreen,
            {InfoScreenData(Service<LeaguesService>().Ladder().LeagueDescription)});
    }

    /// When the season ends: the arena tells how.
    void OnUpdate(float, bool isTopScreen) override
    {
        const eng::DateTime end = Service<LeaguesService>().GetSeasonEnd();
        if (isTopScreen && std::exchange(m_End, end) != end)
            eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        const auto& leagues = Service<LeaguesService>();
        const LeagueSetting& ladder = leagues.Ladder();
        const LeagueSetting::Place own = leagues.GetPlace();
        m_Season->SetText(LocalizedTermId("LEAGUES_SEASON").GetTranslationFormatted(leagues.GetSeason()));
        m_End = leagues.GetSeasonEnd();
        m_Left->SetEndTime(m_End);
        m_Rewards->LoadRewards(own.Tier->SeasonalRewards);

        const size_t count = static_cast<size_t>(ladder.GetTierCount()) + ladder.m_Leagues.size();
        const auto rows = PopulateChildWidgets(*m_Content, *m_Row, count, Widgets(), Surplus::Hide);
        size_t row = 0, ownRow = 0;
        float share = 0; // of the way down to the player's own tier
        for (int rank = ladder.GetTierCount() - 1; rank >= 0; --rank) {
            const LeagueSetting::Place place = ladder.GetPlaceOfRank(rank);
            if (place.TierIndex + 1 == static_cast<int>(place.League->Tiers.size()))
                rows[row++]->ShowHead(*place.League);
            if (rank == own.Rank) {
                ownRow = row;
                share = static_cast<float>(row) / static_cast<float>(count - 1);
            }
            rows[row++]->ShowTier(place, own.Rank, leagues.GetScore());
        }
        eng::Canvases::current().layoutNow(m_Scroll->content());
        m_Scroll->setNormalisedPosition(eng::Axis::Vertical, 1 - share);
        if (Service<LeaguesService>().TakeSeenRank() < own.Rank)
            rows[ownRow]->Climb();
    }
};

} // namespace Corvane
