#include "castle/campaign/CampaignList.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "castle/map/WorldLands.h"
#include "castle/wall/CastleSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/scrolling/ZoomableScrollRect.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// The plate of a land: the stars that were won there, or what is missing to open it. A tap leads to its
/// stages.
class WorldLandWidget final : public ScreenWidget {
    DESCRIBED(WorldLandWidget, ScreenWidget)
    FIELD(int, m_Index) = 0; // of its act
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
    FIELD(std::vector<eng::Handle<eng::Block>>, m_Way); // over the water to it

public:
    bool IsOpen() const { return Service<StoryActs>().IsStoryActUnlocked(Act()); }

private:
    void created() override { m_Button->SetListener({this, &WorldLandWidget::OnClick}); }
    void OnShow(bool) override
    {
        const StoryActSettingId act = Act();
        const auto& acts = Service<StoryActs>();
        const bool isOpen = IsOpen();
        const char* const hue = isOpen ? "gold" : "stone";
        m_Plate->setHue(hue);
        m_Medal->setHue(hue);
        for (const eng::Handle<eng::Block>& stone : m_Way)
            stone->setHue(hue);
        m_Picture->object().setActive(isOpen);
        m_LockedGroup->setActive(!isOpen);
        eng::detach(LoadSprite(m_Picture, act->StoryImage));
        m_Name->SetText(act->GetStoryActName());
        const int stageBefore = Service<CastleService>().GetStageNumber(act->Stages.front()) - 1;
        m_StageGroup->setActive(!isOpen && stageBefore > 0);
        m_Stage->SetText(m_StageText.GetTranslationFormatted(stageBefore));
        const eng::Int2 won = acts.GetStarsFromAct(act);
        const eng::Int2 needed(acts.GetStarsFromAct(act->ConditionStoryActSettingId).x, act->StarsToUnlock);
        const eng::Int2 stars = isOpen ? won : needed;
        m_StarsGroup->setActive(isOpen || act->HasStarsCondition);
        m_Stars->SetText(m_StarsText.GetTranslationFormatted(std::min(stars.x, stars.y), stars.y));
    }

    StoryActSettingId Act() const
    {
        const StageDifficulty difficulty = Service<CastleService>().GetSelectedDifficulty();
        return Service<StoryActs>().GetActs(difficulty).at(static_cast<size_t>(m_Index));
    }

    void OnClick()
    {
        const StoryActSettingId act = Act();
        const auto& acts = Service<StoryActs>();
        auto& list = Service<CampaignList>();
        const bool isOpen = acts.IsStoryActUnlocked(act);
        list.SetStoryActShown(act, !isOpen);
        list.SetScrollInitialized(
            list.GetStageScrollIndex(isOpen ? acts.GetHighestAvailableStage(act).GetGuid() : act.GetGuid()));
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
            castle.GetStageNumber(newest), castle.GetNumberOfStages(m_CastleSettingId)));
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
    FIELD(std::vector<eng::Handle<WorldLandWidget>>, m_Lands);
    FIELD(eng::Handle<eng::Rectangle>, m_Castle);
    FIELD(eng::Handle<eng::Rectangle>, m_Player); // stands on the newest land
    eng::Handle<WorldLands> m_OpenWorld;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_ZoomScrollRect->ResetZoom();
        if (m_OpenWorld)
            return eng::finished();
        m_OpenWorld = &eng::copy(*m_World);
        return m_OpenWorld->ShowCastle(Service<CastleSkinService>().GetEquipped()->m_Template);
    }
    void OnShow(bool) override
    {
        m_OpenWorld->SetDrawn(true);
        m_Castle->setPosition(m_OpenWorld->OnMap(m_OpenWorld->CastlePlace()));
        for (size_t i = 0; i < m_Lands.size(); ++i) {
            WorldLand& land = *m_OpenWorld->Lands()[i];
            const bool isOpen = m_Lands[i]->IsOpen();
            land.SetOpen(isOpen);
            eng::Rectangle::require(m_Lands[i]->object()).setPosition(m_OpenWorld->OnMap(land.PlatePlace()));
            if (isOpen)
                m_Player->setPosition(m_OpenWorld->OnMap(land.PlayerPlace()));
        }
    }
    void OnHide(bool, bool) override { m_OpenWorld->SetDrawn(false); }
    void OnCleanUp(bool) override
    {
        if (m_OpenWorld)
            eng::destroy(&m_OpenWorld->object());
    }
    void lateUpdate() override
    {
        if (m_OpenWorld)
            m_OpenWorld->Follow(*m_ZoomScrollRect);
    }
};

} // namespace Corvane
