#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "minigames/core/MiniGameBaseScreen.h"
#include "minigames/core/RewardSlot.h"
#include "minigames/orbs/LanternSky.h"
#include "minigames/orbs/MiniGameOrbBehaviour.h"

namespace Corvane {

/// What is in a lantern. It lies over it.
class OrbBoxWidget final : public eng::Component {
    DESCRIBED(OrbBoxWidget, eng::Component)
    FIELD(eng::Handle<ItemSlotWidget>, m_Reward);
    FIELD(eng::Handle<eng::Object>, m_Checkmark);
    FIELD(eng::Handle<eng::Object>, m_Glow); // while the light is here

public:
    void Show(const OrbBox& box)
    {
        m_Reward->object().setActive(!box.IsOpened);
        m_Checkmark->setActive(box.IsOpened);
        m_Glow->setActive(false);
        if (!box.IsOpened)
            ShowReward(*m_Reward, box.Reward);
    }
    void SetLit(bool isLit) { m_Glow->setActive(isLit); }
};

/// The Lantern Night: a light leaps from lantern to lantern, and one opens.
class MiniGameOrbScreen final : public MiniGameScreen<MiniGameOrbBehaviour> {
    DESCRIBED(MiniGameOrbScreen, MiniGameScreen<MiniGameOrbBehaviour>)
    FIELD(std::vector<eng::Handle<OrbBoxWidget>>, m_OrbBoxes);
    FIELD(eng::Handle<GuiButton>, m_RollButton);
    FIELD(eng::Handle<eng::Object>, m_Rays); // behind a big win
    FIELD(float, m_StepSeconds) = 0.22f;
    FIELD(std::vector<AudioActionSettingsId>, m_SelectSounds); // of each step, up the scale
    FIELD(AudioActionSettingsId, m_OpenSound);
    FIELD(AudioActionSettingsId, m_LegendaryOpenSound);

    eng::Handle<LanternSky> Sky() const { return Model<LanternSky>(); }

    void Initialize(IContext& context) override
    {
        MiniGameBaseScreen::Initialize(context);
        m_RollButton->SetListener({this, &MiniGameOrbScreen::OnRoll});
    }

    void ShowBoard() override
    {
        const std::vector<OrbBox>& boxes = Game()->GetBoard().Boxes();
        m_Rays->setActive(false);
        Sky()->Hang(Game()->Data().GetSeed());
        for (size_t i = 0; i < m_OrbBoxes.size(); ++i)
            ShowBox(i, boxes[i]);
    }
    void ShowBox(size_t i, const OrbBox& box)
    {
        m_OrbBoxes[i]->Show(box);
        Sky()->SetLight(i, box.IsOpened ? LanternSky::Light::Opened : LanternSky::Light::Closed);
    }

    void OnUpdate(float time, bool isTopScreen) override
    {
        MiniGameBaseScreen::OnUpdate(time, isTopScreen);
        for (size_t i = 0; i < m_OrbBoxes.size() && Sky(); ++i) {
            auto& box = eng::Rectangle::require(m_OrbBoxes[i]->object());
            const auto& parent = eng::Rectangle::require(*m_OrbBoxes[i]->object().parent());
            if (const std::optional<eng::Vec2> at = parent.toLocal(Sky()->OnScreen(i)))
                box.setPosition(*at);
        }
    }

    // --- a move

    void OnRoll() { eng::detach(Roll()); }
    eng::Task<> Roll()
    {
        MiniGameOrbBehaviour* game = Game();
        if (!game || IsPlaying())
            co_return;
        const int tickets = game->GetTickets();
        const std::optional<OrbBoard::Roll> roll = game->TryRoll();
        if (!roll)
            co_return m_Head->OpenMarket();
        const eng::Subscription playing = StartPlaying();
        m_Head->ShowTickets(tickets - 1);

        const std::vector<size_t>& path = roll->OrbIndexPath;
        for (size_t step = 0; step < path.size(); ++step) {
            Sky()->SetLight(path[step], LanternSky::Light::Lit);
            m_OrbBoxes[path[step]]->SetLit(true);
            if (step > 0)
                Sky()->DrawTrail(step - 1, path[step - 1], path[step]);
            if (step + 1 == path.size())
                break;
            Sky()->Grow(path[step], static_cast<double>(m_StepSeconds));
            if (!IsSkipped())
                ISoundService::PlayNow(m_SelectSounds.at(step % m_SelectSounds.size()), SoundOf::Interface);
            co_await Pause(static_cast<double>(m_StepSeconds));
        }
        const size_t opened = path.back();
        Sky()->Grow(opened, 0.3);
        ISoundService::PlayNow(roll->LegendaryOpen ? m_LegendaryOpenSound : m_OpenSound, SoundOf::Interface);
        ShowPrize(roll->Reward, m_OrbBoxes[opened]->object().position());
        if (roll->LegendaryOpen) {
            m_Rays->setActive(true);
            Sky()->Celebrate();
            ShowBigWord("GAME_GOLDEN");
        }
        co_await Pause(roll->LegendaryOpen ? 1.8 : 0.6);
        if (!Game())
            co_return;
        Sky()->ClearTrail();
        if (roll->LegendaryOpen) {
            ShowBoard(); // all are lit anew
            for (size_t i = 0; i < m_OrbBoxes.size(); ++i)
                Sky()->Grow(i, 0.2);
        } else {
            for (const size_t lantern : path)
                ShowBox(lantern, Game()->GetBoard().Boxes()[lantern]);
        }
        m_Head->UpdateProgress();
        OpenWonChests();
    }
};

} // namespace Corvane
