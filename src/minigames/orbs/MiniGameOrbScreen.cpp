/*
 * Plays the lantern game and two variants of it, with flat widgets that follow the models in the
 * sky. Roll has the game decide and grant everything first, then walks the light along the path,
 * calls Open for the last lantern, and either Renew for a new board or ShowBox for the lanterns it
 * touched. The variants replace these three steps and leave Roll alone. The game can go away
 * during a wait, so Game() is asked again before it is used.
 */
#include "device/ISoundService.h"
#include "engine/ui/Tweens.h"
#include "minigames/core/MiniGameBaseScreen.h"
#include "minigames/core/RewardSlot.h"
#include "minigames/orbs/DragonFlight.h"
#include "minigames/orbs/Fireworks.h"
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
    // Reckons from the noted scale and not from the current one, since lateUpdate calls it each
    // frame and the shares would multiply.
    void SetSize(float share) { object().setLocalScale(m_Scale * share); }

private:
    void created() override { m_Scale = object().localScale(); }

    eng::Vec3 m_Scale{1};
};

/// The Lantern Night: a light leaps from lantern to lantern, and one opens.
class MiniGameOrbScreen : public MiniGameScreen<MiniGameOrbBehaviour> {
    DESCRIBED(MiniGameOrbScreen, MiniGameScreen<MiniGameOrbBehaviour>)
    FIELD(std::vector<eng::Handle<OrbBoxWidget>>, m_OrbBoxes);
    FIELD(eng::Handle<GuiButton>, m_RollButton);
    FIELD(eng::Handle<eng::Group>, m_Rays); // behind a big win
    FIELD(float, m_StepSeconds) = 0.22f;
    FIELD(std::vector<AudioActionSettingsId>, m_SelectSounds); // of each step, up the scale
    FIELD(AudioActionSettingsId, m_OpenSound);
    FIELD(AudioActionSettingsId, m_LegendaryOpenSound);

protected:
    eng::Handle<LanternSky> Sky() const { return Model<LanternSky>(); }

    /// The light has come to rest on a lantern.
    virtual eng::Task<> Open(size_t lantern, OrbBoard::Roll roll)
    {
        Sky()->Grow(lantern, 0.3);
        Sky()->Spark(lantern);
        ISoundService::PlayNow(roll.LegendaryOpen ? m_LegendaryOpenSound : m_OpenSound, SoundOf::Interface);
        // ShowWin takes the roll by reference, and this copy is gone once Open returns. That works
        // because ShowWin is a plain function that has read the roll before it returns; as a
        // coroutine it would need a copy of its own.
        return ShowWin(lantern, roll);
    }
    /// The golden one was opened: all are lit anew.
    virtual eng::Task<> Renew()
    {
        ShowBoard();
        for (size_t i = 0; i < m_OrbBoxes.size(); ++i)
            Sky()->Grow(i, 0.2);
        return eng::finished();
    }

    eng::Task<> ShowWin(size_t lantern, const OrbBoard::Roll& roll)
    {
        ShowPrize(roll.Reward, m_OrbBoxes[lantern]->object().position(),
            roll.LegendaryOpen ? RaritySettingId() : roll.Rarity); // a big win has a word of its own
        if (roll.LegendaryOpen) {
            FadeRays(1);
            Sky()->Celebrate();
            ShowBigWord("GAME_GOLDEN");
        }
        return Pause(roll.LegendaryOpen ? 1.8 : 0.6);
    }
    void FadeRays(float to) { eng::tween::alpha(*m_Rays, to, 0.15); }

    void Initialize(IContext& context) override
    {
        MiniGameBaseScreen::Initialize(context);
        m_RollButton->SetListener({this, &MiniGameOrbScreen::OnRoll});
    }

    void ShowBoard() override
    {
        const std::vector<OrbBox>& boxes = Game()->GetBoard().Boxes();
        FadeRays(0);
        // Must come before ShowBox: Hang switches all lanterns on, and the fireworks hide the
        // opened ones again in their ShowBox.
        Sky()->Hang(Game()->Data().GetSeed());
        for (size_t i = 0; i < m_OrbBoxes.size(); ++i)
            ShowBox(i, boxes[i]);
    }
    virtual void ShowBox(size_t i, const OrbBox& box)
    {
        m_OrbBoxes[i]->Show(box);
        Sky()->SetLight(i, box.IsOpened ? LanternSky::Light::Opened : LanternSky::Light::Closed);
    }

    /// Late, since the lanterns have moved by then: a frame behind, a tick would hang where one has gone.
    void lateUpdate() override
    {
        for (size_t i = 0; i < m_OrbBoxes.size() && Sky(); ++i) {
            PutAt(m_OrbBoxes[i]->object(), Sky()->OnScreen(i));
            m_OrbBoxes[i]->SetSize(Sky()->SizeOf(i));
            // A lantern that is burnt or has burst takes its widget with it, and Hang brings both
            // back.
            m_OrbBoxes[i]->object().setActive(Sky()->IsHanging(i));
        }
    }

private:
    // --- a move

    void OnRoll() { eng::detach(Roll()); }
    // The path and the reward come from the roll and not from the board, which is already a new
    // one after a big win. Until Renew, the widgets go on showing the old prizes.
    eng::Task<> Roll()
    {
        MiniGameOrbBehaviour* game = Game();
        if (!game || IsPlaying())
            co_return;
        // Read before TryRoll pays and grants, so that the number shown next differs by the price
        // alone.
        const int tickets = game->GetTickets();
        const std::optional<OrbBoard::Roll> roll = game->TryRoll();
        if (!roll)
            co_return m_Head->OpenMarket();
        // Kept as a local so that it ends with the coroutine, whichever return is taken.
        const eng::Subscription playing = StartPlaying();
        m_Head->ShowTickets(tickets - 1);

        const std::vector<size_t>& path = roll->OrbIndexPath;
        for (size_t step = 0; step < path.size(); ++step) {
            Sky()->SetLight(path[step], LanternSky::Light::Lit);
            m_OrbBoxes[path[step]]->SetLit(true);
            // Part 0 joins the first two lanterns, so a path of five uses parts 0 to 3.
            if (step > 0)
                Sky()->DrawTrail(step - 1, path[step - 1], path[step]);
            // The last lantern is lit like the others, but its growth, sound and pause are left to
            // Open.
            if (step + 1 == path.size())
                break;
            Sky()->Grow(path[step], static_cast<double>(m_StepSeconds));
            // Starts over when the path has more steps than there are sounds. The list must not be
            // empty.
            if (!IsSkipped())
                ISoundService::PlayNow(m_SelectSounds.at(step % m_SelectSounds.size()), SoundOf::Interface);
            co_await Pause(static_cast<double>(m_StepSeconds));
        }
        co_await Open(path.back(), *roll);
        if (!Game())
            co_return;
        Sky()->ClearTrail();
        if (roll->LegendaryOpen)
            co_await Renew();
        else
            for (const size_t lantern : path)
                ShowBox(lantern, Game()->GetBoard().Boxes()[lantern]);
        if (!Game())
            co_return;
        co_await EndMove();
    }
};

/// A night on which the golden lantern wakes a dragon, and it takes them all.
class MiniGameDragonHuntScreen final : public MiniGameOrbScreen {
    DESCRIBED(MiniGameDragonHuntScreen, MiniGameOrbScreen)
    FIELD(AudioActionSettingsId, m_DragonFireSound);

    // The flight leaves the lanterns shrunk and hidden. The inherited Renew has to follow, since
    // its ShowBoard hangs them at full size with the new prizes.
    eng::Task<> Renew() override
    {
        FadeRays(0);
        ISoundService::PlayNow(m_DragonFireSound, SoundOf::Interface);
        co_await Play(Model<DragonFlight>()->Fly(3));
        if (Game())
            co_await MiniGameOrbScreen::Renew();
    }
};

/// Rockets in place of lanterns: what is opened flies off and bursts, and after the golden one they all come
/// down anew.
class MiniGameFireworksScreen final : public MiniGameOrbScreen {
    DESCRIBED(MiniGameFireworksScreen, MiniGameOrbScreen)
    FIELD(AudioActionSettingsId, m_FlySound);
    FIELD(AudioActionSettingsId, m_ExplodeSound);
    FIELD(AudioActionSettingsId, m_ReshuffleSound);

    eng::Task<> Open(size_t rocket, OrbBoard::Roll roll) override
    {
        // The trail ends at the place that the rocket is about to leave, so it goes first.
        Sky()->ClearTrail();
        ISoundService::PlayNow(m_FlySound, SoundOf::Interface);
        co_await Play(Model<Fireworks>()->Launch(rocket));
        ISoundService::PlayNow(m_ExplodeSound, SoundOf::Interface);
        // Waits for the flight to end, since it sets off the explosion where the rocket is now and
        // stops the burning. The widget has followed the rocket, so the prize appears up there
        // too.
        Model<Fireworks>()->Burst(rocket);
        co_await ShowWin(rocket, roll);
    }
    eng::Task<> Renew() override
    {
        ISoundService::PlayNow(m_ReshuffleSound, SoundOf::Interface);
        // Hangs the rockets in their new places, which Drop then reads as the places to land. The
        // other way round, they would fall to the old ones.
        ShowBoard();
        return Play(Model<Fireworks>()->Drop());
    }
    void ShowBox(size_t i, const OrbBox& box) override
    {
        MiniGameOrbScreen::ShowBox(i, box);
        // An opened lantern stays and changes colour, but a rocket that has burst must not be seen
        // again until the board is new.
        Sky()->Lantern(i).setActive(!box.IsOpened);
    }
};

} // namespace Corvane
