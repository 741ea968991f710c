#include "castle/campaign/CampaignList.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryActPanelWidget.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/scrolling/ZoomableScrollRect.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// A land of the campaign. A tap leads to its stages.
class WorldLandWidget final : public ScreenWidget {
    DESCRIBED(WorldLandWidget, ScreenWidget)
    FIELD(int, m_Index) = 0; // of its act
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<StoryActPanelWidget>, m_Panel);

    void created() override { m_Button->SetListener({this, &WorldLandWidget::OnClick}); }
    void OnShow(bool) override
    {
        const StoryActSettingId act = Act();
        m_Panel->SetData(act, Context());
        eng::detach(LoadSprite(m_Picture, act->StoryImage));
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

/// The player's castle among the lands: how it looks, how far its stages are won, and what it has earned.
class MapCastleWidget final : public ScreenWidget {
    DESCRIBED(MapCastleWidget, ScreenWidget)
    FIELD(CastleSettingId, m_CastleSettingId);
    FIELD(ScenerySettingId, m_Scenery); // behind a tap
    FIELD(eng::Handle<GuiButton>, m_CastleButton);
    FIELD(eng::Handle<eng::Object>, m_LockGroup);
    FIELD(eng::Handle<TextHandler>, m_CastleName);
    FIELD(eng::Handle<TextHandler>, m_StageName);
    FIELD(LocalizedTermId, m_CastleNameLocalized); // {0}: the newest stage, {1}: how many there are
    FIELD(eng::Handle<eng::Image>, m_CastleSkinImage);
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBarWidget); // the stores of its income
    FIELD(eng::Handle<eng::Object>, m_IdleRewardNotification); // once they are full
    FIELD(eng::Handle<eng::Image>, m_WallIcon);
    FIELD(eng::Handle<TextHandler>, m_WallName);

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

        auto& looks = Service<CastleSkinService>();
        eng::detach(LoadSprite(m_CastleSkinImage, looks.GetEquipped()->m_CastleIcon));
        m_ProgressBarWidget->SetFillAmount(looks.Income().GetTotalRewardProgress());
        m_IdleRewardNotification->setActive(looks.Income().IsIdleRewardFull());
        const WallSkinSettingsId wall = Service<WallSkinService>().GetEquipped();
        eng::detach(LoadSprite(m_WallIcon, wall->m_WallIconSmall));
        m_WallName->SetText(wall->m_WallName.GetTranslation());
    }

    void OnCastleClick() { Service<ISceneryService>().Show(m_Scenery); }
};

/// All lands of the campaign at once, to move and zoom.
class WorldMapScreen final : public ScreenView {
    DESCRIBED(WorldMapScreen, ScreenView)
    FIELD(eng::Handle<ZoomableScrollRect>, m_ZoomScrollRect);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_ZoomScrollRect->ResetZoom();
        return eng::finished();
    }
};

} // namespace Corvane
