#include "castle/IWallService.h"
#include "castle/campaign/CampaignList.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/CastleShowcase.h"
#include "castle/map/WorldLands.h"
#include "castle/wall/CastleSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/tasks/Join.h"
#include "engine/ui/Block.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenView.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/scrolling/ZoomableScrollRect.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

namespace {

const char* HueOf(bool isOpen)
{
    return isOpen ? "gold" : "stone";
}

} // namespace

/// The plate of a land: the stars that were won there, or what is missing to open it. A tap leads to its
/// stages.
class WorldLandWidget final : public ScreenWidget {
    DESCRIBED(WorldLandWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Block>, m_Plate);
    FIELD(eng::Handle<eng::Block>, m_Medal);
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Object>, m_StageGroup); // the one to win first
    FIELD(eng::Handle<TextHandler>, m_Stage);
    FIELD(LocalizedTermId, m_StageText);
    FIELD(eng::Handle<eng::Object>, m_StarsGroup);
    FIELD(eng::Handle<TextHandler>, m_Stars);
    FIELD(LocalizedTermId, m_StarsText);
    StoryActSettingId m_Act;

public:
    void ShowAct(const StoryActSettingId& act, const StoryActs& acts, const CastleService& castle)
    {
        m_Act = act;
        const bool isOpen = acts.IsStoryActUnlocked(act);
        m_Plate->setHue(HueOf(isOpen));
        m_Medal->setHue(HueOf(isOpen));
        m_Picture->object().setActive(isOpen);
        m_LockedGroup->setActive(!isOpen);
        eng::detach(LoadSprite(m_Picture, act->StoryImage));
        m_Name->SetText(act->GetStoryActName());
        const StageSettingId& first = act->Stages.front();
        const int stageBefore = castle.GetStageNumber(first) - 1;
        m_StageGroup->setActive(!isOpen && !castle.IsStageUnlocked(first, acts.DifficultyOf(act)));
        m_Stage->SetText(m_StageText.GetTranslationFormatted(stageBefore));
        const eng::Int2 won = acts.GetStarsFromAct(act);
        const eng::Int2 needed(acts.GetStarsFromAct(act->ConditionStoryActSettingId).x, act->StarsToUnlock);
        const eng::Int2 stars = isOpen ? won : needed;
        m_StarsGroup->setActive(isOpen || act->HasStarsCondition);
        m_Stars->SetText(m_StarsText.GetTranslationFormatted(std::min(stars.x, stars.y), stars.y));
    }

private:
    void created() override { m_Button->SetListener({this, &WorldLandWidget::OnClick}); }
    void OnClick()
    {
        const auto& acts = Service<StoryActs>();
        auto& list = Service<CampaignList>();
        const bool isOpen = acts.IsStoryActUnlocked(m_Act);
        const StageSettingId stage = isOpen ? acts.GetHighestAvailableStage(m_Act) : StageSettingId();
        list.SetStoryActShown(m_Act, !isOpen);
        list.SetScrollInitialized(list.GetStageScrollIndex(isOpen ? stage.GetGuid() : m_Act.GetGuid()));
        list.SetSeenStage(stage);
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
};

/// The player's castle among the lands: how far its stages are won, and what it has earned.
class MapCastleWidget final : public ScreenWidget {
    DESCRIBED(MapCastleWidget, ScreenWidget)
    FIELD(CastleSettingId, m_CastleSettingId);
    FIELD(ScenerySettingId, m_Scenery); // behind a tap
    FIELD(eng::Handle<GuiButton>, m_CastleButton);
    FIELD(eng::Handle<eng::Object>, m_LockGroup);
    FIELD(eng::Handle<TextHandler>, m_CastleName);
    FIELD(eng::Handle<TextHandler>, m_StageName);
    FIELD(LocalizedTermId, m_CastleNameLocalized); // {0}: the newest stage, {1}: how many there are
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBarWidget); // the stores of its income
    FIELD(eng::Handle<eng::Object>, m_IdleRewardNotification); // once they are full

    void created() override { m_CastleButton->SetListener({this, &MapCastleWidget::OnCastleClick}); }
    void OnShow(bool) override
    {
        const auto& castle = Service<CastleService>();
        const bool isOpen = castle.IsCastleUnlocked(m_CastleSettingId);
        m_CastleButton->setInteractable(isOpen);
        m_LockGroup->setActive(!isOpen);
        m_CastleName->SetText(m_CastleSettingId->CastleName.GetTranslation());
        const StageSettingId newest
            = castle.GetLastUnlockedStageId(m_CastleSettingId, StageDifficulty::Common);
        m_StageName->SetText(m_CastleNameLocalized.GetTranslationFormatted(
            std::max(m_CastleSettingId->GetStageNumber(newest), 1), // none is open yet: the first
            castle.GetNumberOfStages(m_CastleSettingId)));
        CastleIncome& income = Service<CastleSkinService>().Income();
        m_ProgressBarWidget->SetFillAmount(income.GetTotalRewardProgress());
        m_IdleRewardNotification->setActive(income.IsIdleRewardFull());
    }

    void OnCastleClick() { Service<ISceneryService>().Show(m_Scenery); }
};

/// All lands of the campaign at once, to move and zoom.
class WorldMapScreen final : public ScreenView {
    DESCRIBED(WorldMapScreen, ScreenView)
    FIELD(eng::AssetRef<WorldLands>, m_World);
    FIELD(eng::Handle<ZoomableScrollRect>, m_ZoomScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Plates);
    FIELD(eng::Handle<WorldLandWidget>, m_Land); // the first plate
    FIELD(eng::Handle<eng::Object>, m_Stones); // over the water from land to land
    FIELD(eng::Handle<eng::Block>, m_Stone); // the first of them
    FIELD(eng::Handle<eng::Rectangle>, m_Castle);
    FIELD(eng::Handle<eng::Rectangle>, m_Player); // stands on the newest land
    eng::Handle<WorldLands> m_OpenWorld;
    eng::Vec2 m_SeenSize{0}; // when the player was last in the middle

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const eng::CancelToken life = eng::life(*this);
        if (!m_OpenWorld)
            m_OpenWorld = &eng::copy(*m_World);
        std::vector<eng::AssetAddress> lands;
        for (const StoryActSettingId& act : Acts())
            lands.push_back(act->WorldTemplate);
        co_await m_OpenWorld->ShowLands(lands);
        co_await ShowCastle();
        life.throwIfCancelled();
    }
    eng::Task<> ShowCastle()
    {
        auto& castle = *m_OpenWorld->object().get<CastleShowcase>();
        std::vector<eng::Task<>> loads;
        loads.push_back(castle.ShowCastle(Service<CastleSkinService>().GetEquipped()->m_Template));
        loads.push_back(castle.ShowWall(Service<IWallService>().GetEquipped()->m_Template));
        return eng::all(std::move(loads));
    }
    void OnShow(bool) override
    {
        m_OpenWorld->SetDrawn(true);
        if (HasJustCome())
            m_ZoomScrollRect->ResetZoom();
        else
            eng::detach(ShowCastle()); // others may have been chosen on a page above
        m_ZoomScrollRect->content()->setSize(eng::Axis::Vertical, m_OpenWorld->HeightOnMap());
        Place(*m_Castle, m_OpenWorld->CastlePlace());
        const auto& acts = Service<StoryActs>();
        const std::vector<StoryActSettingId> all = Acts();
        const auto plates = PopulateChildWidgets(*m_Plates, *m_Land, all.size(), Widgets(), Surplus::Hide);
        std::vector<std::pair<eng::Vec3, bool>> stones; // true: the way is open
        for (size_t i = 0; i < all.size(); ++i) {
            WorldLand& land = *m_OpenWorld->Lands()[i];
            const bool isOpen = acts.IsStoryActUnlocked(all[i]);
            land.SetOpen(isOpen);
            plates[i]->ShowAct(all[i], acts, Service<CastleService>());
            Place(eng::Rectangle::require(plates[i]->object()), land.PlatePlace());
            for (const eng::Vec3 stone : land.Way())
                stones.emplace_back(stone, isOpen);
            if (isOpen)
                Place(*m_Player, land.PlayerPlace());
        }
        const auto blocks
            = PopulateChildWidgets(*m_Stones, *m_Stone, stones.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < stones.size(); ++i) {
            blocks[i]->setHue(HueOf(stones[i].second));
            Place(eng::Rectangle::require(blocks[i]->object()), stones[i].first);
        }
        if (HasJustCome())
            ShowPlayer();
    }
    void ShowPlayer()
    {
        m_SeenSize = m_ZoomScrollRect->viewport().size();
        m_ZoomScrollRect->setNormalisedPosition(m_ZoomScrollRect->positionCentredOn(*m_Player));
    }
    void OnHide(bool, bool) override { m_OpenWorld->SetDrawn(false); }
    void OnCleanUp(bool) override
    {
        if (m_OpenWorld)
            eng::destroy(&m_OpenWorld->object());
    }
    void Place(eng::Rectangle& element, eng::Vec3 place) const
    {
        element.setPosition(m_OpenWorld->OnMap(place));
    }
    std::vector<StoryActSettingId> Acts() const
    {
        std::vector<StoryActSettingId> acts
            = Service<StoryActs>().GetActs(Service<CastleService>().GetSelectedDifficulty());
        std::erase_if(acts, [](const StoryActSettingId& act) { return act->IsComingSoon; });
        return acts;
    }
    void lateUpdate() override
    {
        if (!m_OpenWorld)
            return;
        if (m_SeenSize != m_ZoomScrollRect->viewport().size())
            ShowPlayer();
        m_OpenWorld->Follow(*m_ZoomScrollRect);
    }
};

} // namespace Corvane
