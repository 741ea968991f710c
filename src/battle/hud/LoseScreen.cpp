#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/hud/Mistake.h"
#include "battle/hud/ResultScreen.h"
#include "battle/hud/WaveBar.h"
#include "battle/run/MatchData.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/IWallService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/assets/Asset.h"
#include "engine/render/ModelRenderer.h"
#include "engine/tasks/Cancel.h"
#include "engine/text/PlayerFormat.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "ui/LocalizedTermId.h"

#include <cmath>

namespace Corvane {

/// Where the player can do what helps.
struct AdviceWay {
    DESCRIBED(AdviceWay)
    FIELD(UpgradeKind, Kind) = UpgradeKind::Card;
    FIELD(LocalizedTermId, Text); // {0}: the name of what helps; none: the common one
    FIELD(QuestNavigationSettingId, Way);
};

/// A lost stage, or one that the player has left: how far it went and why it ended, what would help next
/// time, and what he keeps.
class LoseScreen final : public ResultScreen {
    DESCRIBED(LoseScreen, ResultScreen)
    FIELD(eng::Handle<eng::Label>, m_Title);
    FIELD(LocalizedTermId, m_LostTitle);
    FIELD(LocalizedTermId, m_LeftTitle); // while the wall still stood
    FIELD(LocalizedTermId, m_LateTitle); // its time was up
    FIELD(eng::Handle<TextHandler>, m_WaveNumber);
    FIELD(LocalizedTermId, m_WaveText); // {0}: its number, {1}: of how many
    FIELD(LocalizedTermId, m_BossText); // {0}: the same, {1}: who still stood, {2}: with how much health
    FIELD(eng::Handle<WaveBar>, m_WaveProgress);
    FIELD(eng::Handle<eng::Object>, m_NothingGroup); // in place of spoils, when there are none
    FIELD(eng::Handle<eng::Object>, m_ReasonGroup);
    FIELD(eng::Handle<TextHandler>, m_Reason); // the main one; the others stand behind "Who did what"
    FIELD(eng::Handle<eng::Image>, m_Worst); // who did most damage to the wall
    FIELD(LocalizedTermId, m_LateText); // {0}: the wave, {1}: of how many
    FIELD(LocalizedTermId, m_WeakWeaponText);
    FIELD(eng::Handle<eng::Object>, m_AdviceGroup);
    FIELD(eng::Handle<eng::Object>, m_WayGroup); // the advice and the button that leads there
    FIELD(eng::Handle<TextHandler>, m_Advice);
    FIELD(eng::Handle<TextHandler>, m_Gain); // of the advice, where no reason stands above it
    FIELD(LocalizedTermId, m_UpgradeText); // {0}: what helps most
    FIELD(LocalizedTermId, m_SaveText); // the same, for who can't pay for it yet
    FIELD(std::vector<AdviceWay>, m_Ways);
    FIELD(eng::Handle<GuiButton>, m_ImproveButton); // leads there
    FIELD(eng::Handle<GuiButton>, m_GotoLibraryScreenButton);
    FIELD(ScenerySettingId, m_LibraryScenery);
    FIELD(eng::Handle<GuiButton>, m_GotoCharacterScreenButton);
    FIELD(ScenerySettingId, m_CharacterScenery);
    FIELD(eng::Handle<eng::Object>, m_StageInfo); // tells of the campaign's stages alone
    bool m_HasFallen = false; // the wall
    const IWallService* m_Walls = nullptr;
    QuestNavigationSettingId m_Way; // to what helps
    eng::Guid m_Thing{};

    void Initialize(IContext& context) override
    {
        ResultScreen::Initialize(context);
        m_Walls = context.Services().Require<IWallService>();
        m_ImproveButton->SetListener({this, &LoseScreen::OnImproveClicked});
        m_GotoLibraryScreenButton->SetListener({this, &LoseScreen::OpenLibraryScreen});
        m_GotoCharacterScreenButton->SetListener({this, &LoseScreen::OpenCharacterScreen});
    }
    void OnShow(bool isOnTop) override
    {
        const bool isNew = !m_OpenStage;
        ResultScreen::OnShow(isOnTop);
        if (isNew)
            eng::detach(ShowWall());
    }
    /// The player's own. It's there before the flash has faded.
    eng::Task<> ShowWall()
    {
        const eng::CancelToken life = eng::life(*m_OpenStage);
        const auto wall = co_await eng::load<eng::Object>(m_Walls->GetEquipped()->m_FallenTemplate, life);
        const eng::Object& shown = eng::copy(*wall, m_OpenStage.get());
        if (m_HasFallen)
            co_return;
        std::vector<eng::ModelRenderer*> parts;
        shown.below(parts); // the first is a whole one
        for (eng::ModelRenderer* part : parts)
            part->setModel(parts.front()->shareModel());
    }
    void OpenLibraryScreen() { Leave(m_LibraryScenery); }
    void OpenCharacterScreen() { Leave(m_CharacterScenery); }
    /// The way begins where the run was begun.
    void OnImproveClicked()
    {
        Leave();
        Service<IQuestNavigationService>().Navigate(m_Way, m_Thing);
    }

    void ShowResult(const GameFinishData&, const MatchData& match) override
    {
        m_HasFallen = match.Health <= 0;
        const bool isLate = match.SecondsLeft.value_or(1) <= 0;
        m_Title->setTerm((match.Health <= 0 ? m_LostTitle : isLate ? m_LateTitle : m_LeftTitle).GetTerm());
        ShowWave(match);
        m_WaveProgress->SetWaves(match.WaveCount);
        m_WaveProgress->SetProgress(match.Progress);
        m_StageInfo->setActive(match.EventId.IsEmpty());
        m_NothingGroup->setActive(!m_Panel->object().isOn());
        m_Panel->object().setActive(true);
        m_Reason->SetText(GetReason(match, ShowAdvice(match)));
        const bool hasWorst = match.WasWallLost() && match.WorstEnemy.IsValid(Report::Silent);
        m_Worst->object().setActive(hasWorst);
        if (hasWorst)
            eng::detach(LoadSprite(m_Worst, match.WorstEnemy->MainIcon));
        const bool hasReason = hasWorst || !m_Reason->GetText().empty();
        m_ReasonGroup->setActive(hasReason);
        m_Gain->object().setActive(!hasReason && !m_Gain->GetText().empty());
        m_AdviceGroup->setActive(hasReason || m_WayGroup->isOn());
    }

    void ShowWave(const MatchData& match) const
    {
        const std::string wave = m_WaveText.GetTranslationFormatted(match.Wave + 1, match.WaveCount);
        const int left = static_cast<int>(std::ceil(100 * match.BossLeft));
        m_WaveNumber->SetText(left > 0
                ? m_BossText.GetTranslationFormatted(wave, match.Boss->EnemyName.GetTranslation(),
                      eng::percentForPlayer(std::to_string(left)))
                : wave);
    }

    /// Answers whether it's another weapon.
    bool ShowAdvice(const MatchData& match)
    {
        const auto advice = FindUpgrade(Context(), match);
        const auto way = std::ranges::find(m_Ways, advice ? advice->Kind : UpgradeKind(), &AdviceWay::Kind);
        constexpr double Felt = 0.003; // who has nearly all hears no more of upgrades
        constexpr float HardlyHurt = 0.9f;
        const bool isForWall
            = advice && (advice->Kind == UpgradeKind::Wall || advice->Kind == UpgradeKind::WallSkill);
        const bool hasWallHeld = match.WallLeft() >= HardlyHurt; // the player has left
        const bool hasWay
            = advice && way != m_Ways.end() && advice->Rise >= Felt && !(isForWall && hasWallHeld);
        m_WayGroup->setActive(hasWay);
        if (!hasWay)
            return false;
        m_Gain->SetText(advice->Gain);
        const LocalizedTermId& text = way->Text.HasValidTermId() ? way->Text
            : advice->CanPay                                     ? m_UpgradeText
                                                                 : m_SaveText;
        m_Advice->SetText(text.GetTranslationFormatted(advice->Name));
        m_Way = way->Way;
        m_Thing = advice->Thing;
        return advice->Kind == UpgradeKind::OtherWeapon;
    }
    /// One sentence, though there may be several: whoever has just lost reads no list.
    std::string GetReason(const MatchData& match, bool hasBetterWeapon) const
    {
        if (!match.WasWallLost())
            return match.SecondsLeft.value_or(1) > 0
                ? ""
                : m_LateText.GetTranslationFormatted(match.Wave + 1, match.WaveCount);
        if (hasBetterWeapon)
            return m_WeakWeaponText.GetTranslation();
        const std::vector<std::string> lessons = GetLessons(Context(), match);
        return lessons.empty() ? "" : lessons.front();
    }
};

} // namespace Corvane
