#include "battle/hud/ResultScreen.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "cards/ICardService.h"
#include "cards/screens/CardItem.h"
#include "castle/IWallService.h"
#include "engine/assets/Asset.h"
#include "engine/tasks/Cancel.h"
#include "framework/Condition.h"
#include "ui/LocalizedTermId.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// What the player can become stronger with, and where.
struct Improvement {
    DESCRIBED(Improvement)
    FIELD(std::shared_ptr<Condition>, Possible); // and payable
    FIELD(ScenerySettingId, Scenery);
};

/// A lost stage, or one that the player has left: how far it went, and what he keeps.
class LoseScreen final : public ResultScreen {
    DESCRIBED(LoseScreen, ResultScreen)
    FIELD(eng::Handle<eng::Label>, m_Title);
    FIELD(LocalizedTermId, m_LostTitle);
    FIELD(LocalizedTermId, m_LeftTitle); // while the wall still stood
    FIELD(LocalizedTermId, m_LateTitle); // its time was up
    FIELD(eng::Handle<TextHandler>, m_WaveNumber);
    FIELD(LocalizedTermId, m_WaveText); // {0}: its number, {1}: of how many
    FIELD(eng::Handle<ProgressBarWidget>, m_WaveProgress);
    FIELD(eng::Handle<eng::Rectangle>, m_Front); // where the bar ends
    FIELD(eng::Handle<GuiButton>, m_ImproveButton);
    FIELD(std::vector<Improvement>, m_Improvements); // the button leads to the first that is possible
    FIELD(eng::Handle<GuiButton>, m_GotoLibraryScreenButton);
    FIELD(ScenerySettingId, m_LibraryScenery);
    FIELD(eng::Handle<eng::Object>, m_AimAdvice); // for who has left it to the crew
    FIELD(eng::Handle<eng::Object>, m_WeaponAdvice); // for who has a better weapon at home
    FIELD(eng::Handle<GuiButton>, m_WeaponButton); // leads to it
    FIELD(eng::Handle<eng::Object>, m_StageInfo); // tells of the campaign's stages alone
    const BattleInformationService* m_Information = nullptr;
    const IWallService* m_Walls = nullptr;

    void Initialize(IContext& context) override
    {
        ResultScreen::Initialize(context);
        m_Information = context.Services().Require<BattleInformationService>();
        m_Walls = context.Services().Require<IWallService>();
        m_ImproveButton->SetListener({this, &LoseScreen::OnImproveClicked});
        m_GotoLibraryScreenButton->SetListener({this, &LoseScreen::OpenLibraryScreen});
        m_WeaponButton->SetListener({this, &LoseScreen::OpenWeapons});
    }
    void OnShow(bool isOnTop) override
    {
        const bool isNew = !m_OpenStage;
        ResultScreen::OnShow(isOnTop);
        if (isNew)
            eng::detach(ShowFallenWall());
    }
    /// The player's own. It's there before the flash has faded.
    eng::Task<> ShowFallenWall()
    {
        const eng::CancelToken life = eng::life(*m_OpenStage);
        const auto wall = co_await eng::load<eng::Object>(m_Walls->GetEquipped()->m_FallenTemplate, life);
        eng::copy(*wall, m_OpenStage.get());
    }
    void OpenLibraryScreen() { Leave(m_LibraryScenery); }
    void OpenWeapons()
    {
        Leave(m_LibraryScenery, {CardItem(Settings<UnitsSettingCollection>().m_DefaultWeaponId)});
    }
    void OnImproveClicked()
    {
        if (const Improvement* improvement = FindImprovement())
            Leave(improvement->Scenery);
    }
    const Improvement* FindImprovement() const
    {
        const auto found = std::ranges::find_if(m_Improvements,
            [this](const Improvement& improvement) { return IsTrue(improvement.Possible.get(), Context()); });
        return found == m_Improvements.end() ? nullptr : &*found;
    }

    void ShowResult(const GameFinishData&, const MatchData& match) override
    {
        const bool isLate = match.SecondsLeft.value_or(1) <= 0;
        m_Title->setTerm((match.Health <= 0 ? m_LostTitle : isLate ? m_LateTitle : m_LeftTitle).GetTerm());
        m_WaveNumber->SetText(m_WaveText.GetTranslationFormatted(match.Wave + 1, match.WaveCount));
        const float share = static_cast<float>(match.Wave + 1) / static_cast<float>(match.WaveCount);
        m_WaveProgress->SetProgress(share);
        m_Front->setAnchors({share, 0.5f}, {share, 0.5f});
        m_StageInfo->setActive(match.EventId.IsEmpty());
        m_ImproveButton->object().setActive(FindImprovement() != nullptr);
        const bool hasAimed = HasAimed();
        m_AimAdvice->setActive(match.Health <= 0 && !hasAimed);
        m_WeaponAdvice->setActive(match.Health <= 0 && hasAimed && Service<ICardService>().HasBetterWeapon());
    }
    /// Also true after a run too short to tell.
    bool HasAimed() const
    {
        constexpr int Some = 5, OneOf = 10;
        const int kills = m_Information->GetCombatTotals().EnemiesDefeated;
        return kills < Some || m_Information->GetAimedKills() > kills / OneOf;
    }
};

} // namespace Corvane
