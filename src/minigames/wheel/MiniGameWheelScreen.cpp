/*
 * Shows the wheel, turns it to where the game says, and lays the flat labels over the model. Spin
 * lets the game settle the move first and then plays it: the turn, the changed tiles, the prize
 * and, if the round is over, a new wheel. ShowTiles and ShowMoves are handed their values because
 * the board may already be in the next round while the old one is still on show. The last swing of
 * a new wheel runs on in m_Settling after the move, and the next spin cuts it short.
 */
#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Palette.h"
#include "minigames/core/MiniGameBaseScreen.h"
#include "minigames/core/RewardSlot.h"
#include "minigames/wheel/MiniGameWheelBehaviour.h"
#include "minigames/wheel/WheelStand.h"

namespace Corvane {

/// What lies on a tile of the wheel. It turns with it.
class MiniGameWheelTile final : public eng::Component {
    DESCRIBED(MiniGameWheelTile, eng::Component)
    FIELD(eng::Handle<ItemSlotWidget>, m_Reward);
    FIELD(eng::Handle<eng::Object>, m_Multiplier);

public:
    void Show(const WheelTile& tile)
    {
        const bool isMultiplier = tile.TileType == EWheelTileType::Multiplier;
        m_Reward->object().setActive(!isMultiplier);
        m_Multiplier->setActive(isMultiplier);
        if (!isMultiplier)
            ShowReward(*m_Reward, tile.Reward);
    }
    void Pop(double delay)
    {
        // Ends an earlier punch at its proper size. A new one begun in the middle of it would take
        // the swollen size for the normal one.
        eng::tween::complete(object());
        eng::tween::punchScale(object(), eng::Vec3(0.4f), 0.45).delay(delay);
    }
};

/// The Harvest Wheel: three seconds of hope.
class MiniGameWheelScreen final : public MiniGameScreen<MiniGameWheelBehaviour> {
    DESCRIBED(MiniGameWheelScreen, MiniGameScreen<MiniGameWheelBehaviour>)
    FIELD(eng::Handle<eng::Object>, m_Labels); // lies over the wheel
    FIELD(std::vector<eng::Handle<MiniGameWheelTile>>, m_Tiles); // clockwise
    FIELD(float, m_LabelRadius) = 2.95f; // in units of the wheel
    FIELD(eng::Handle<GuiButton>, m_SpinButton);
    FIELD(eng::Handle<TextHandler>, m_MoveCountText);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_MoveMarks);
    FIELD(float, m_SpinSeconds) = 3;
    FIELD(int, m_Turns) = 6; // whole ones of a spin
    FIELD(AudioActionSettingsId, m_BulbAudio);
    FIELD(AudioActionSettingsId, m_TileHitAudio);
    FIELD(AudioActionSettingsId, m_MultiplierHitAudio);
    FIELD(AudioActionSettingsId, m_LegendaryWinAudio);

    eng::Tween m_Settling; // of a new wheel, while the player has free hands

    eng::Handle<WheelStand> Stand() const { return Model<WheelStand>(); }

    void Initialize(IContext& context) override
    {
        MiniGameBaseScreen::Initialize(context);
        m_SpinButton->SetListener({this, &MiniGameWheelScreen::OnSpin});
    }

    // --- what is seen

    void ShowBoard() override
    {
        MiniGameWheelBehaviour& game = *Game();
        Stand()->SetRotation(game.Data().m_CurrentZRotation);
        ShowTiles(game.GetBoard().Tiles());
        ShowMoves(static_cast<int>(game.Data().m_PreviousMoves.size()));
    }
    void ShowTiles(const std::vector<WheelTile>& tiles)
    {
        for (size_t i = 0; i < m_Tiles.size(); ++i) {
            const std::string& hue = Game()->Setting().GetTileTypeSettings(tiles[i].TileType).Hue;
            Stand()->SetField(i, eng::paletteColour(hue));
            m_Tiles[i]->Show(tiles[i]);
        }
    }
    void ShowMoves(int moves)
    {
        m_MoveCountText->SetText(eng::format("{0}/{1}", moves, Game()->Setting().MaxMoves));
        for (size_t i = 0; i < m_MoveMarks.size(); ++i)
            m_MoveMarks[i]->setActive(static_cast<int>(i) < moves);
    }

    /// The labels stay on the wheel, however wide the window is. Late, since the wheel has turned by then: a
    /// frame behind, each would fly over its neighbour's field.
    void lateUpdate() override
    {
        if (!Stand())
            return;
        const eng::Vec2 centre = Stand()->CentreOnScreen();
        // Measured in the parent, because the labels themselves are moved and turned below and
        // would distort their own measure.
        const auto& parent = eng::Rectangle::require(*m_Labels->parent());
        const std::optional<eng::Vec2> at = parent.toLocal(centre);
        // A second point, one label radius to the side on the screen, tells how long that radius
        // is in the units of the parent at the present window size.
        const std::optional<eng::Vec2> beside
            = parent.toLocal(centre + eng::Vec2(Stand()->PixelsPerUnit() * m_LabelRadius, 0));
        if (!at || !beside)
            return;
        eng::Rectangle::require(*m_Labels).setPosition(*at);
        m_Labels->setLocalAngles({0, 0, -Stand()->Rotation()});
        const float radius = beside->x - at->x, width = 2 * eng::Pi / static_cast<float>(m_Tiles.size());
        for (size_t i = 0; i < m_Tiles.size(); ++i) {
            // Angles run clockwise from the top: of 8 tiles, tile 0 has sine 0 and cosine 1 and
            // sits above the centre, tile 2 at 90 degrees sits to the right. The turn of the wheel
            // is not added, as the parent has it.
            const float angle = width * static_cast<float>(i);
            eng::Rectangle::require(m_Tiles[i]->object())
                .setPosition(eng::Vec2(std::sin(angle), std::cos(angle)) * radius);
        }
    }

    // --- a spin

    void OnSpin() { eng::detach(Spin()); }
    eng::Task<> Spin()
    {
        MiniGameWheelBehaviour* game = Game();
        if (!game || IsPlaying())
            co_return;
        // A wheel still swinging would go on setting the angle against the new turn, and TurnTo
        // would start from a passing angle.
        m_Settling.complete();
        // Taken before TrySpin changes them, so that the display can go on from the round that the
        // player still sees.
        const int tickets = game->GetTickets(), moves = static_cast<int>(game->Data().m_PreviousMoves.size());
        const std::optional<WheelBoard::Landing> landing = game->TrySpin();
        if (!landing)
            co_return m_Head->OpenMarket();
        const eng::Subscription playing = StartPlaying();
        m_Head->ShowTickets(tickets - 1);
        Stand()->Shine(WheelStand::Lights::Spin);
        co_await Play(TurnTo(landing->Rotation));
        if (!Game())
            co_return; // it has ended meanwhile

        const bool isMultiplier = landing->Rewards.empty();
        Stand()->Shine(isMultiplier ? WheelStand::Lights::Double : WheelStand::Lights::Hit);
        ShowTiles(landing->Changed);
        ShowMoves(moves + 1);
        for (size_t i = 0; i < m_Tiles.size(); ++i) // outwards from the one that was hit
            if ((i == landing->Tile) != isMultiplier) {
                // The distance round the ring, the shorter way. With 8 tiles and a hit on 6, tile
                // 1 is 3 away one way and 5 the other, so it pops after 0.3 seconds. Adding the
                // size first keeps the unsigned difference from wrapping.
                const size_t away = (i + m_Tiles.size() - landing->Tile) % m_Tiles.size();
                m_Tiles[i]->Pop(0.1 * static_cast<double>(std::min(away, m_Tiles.size() - away)));
            }
        if (!isMultiplier)
            ShowPrize(landing->Rewards.front(), m_Tiles[landing->Tile]->object().position());
        ISoundService::PlayNow(isMultiplier ? m_MultiplierHitAudio : m_TileHitAudio, SoundOf::Interface);

        if (landing->EndsRound != WheelBoard::Round::GoesOn)
            co_await ShowNewRound(landing->EndsRound == WheelBoard::Round::Won);
        co_await EndMove();
    }

    eng::Tween TurnTo(float rotation)
    {
        const float from = Stand()->Rotation();
        // Whole turns already made are kept, so the wheel runs on forwards. From 450 to a rotation
        // of 90 with 6 turns it goes to 90 + 360 * 7 = 2610, which is exactly six turns.
        const float to = rotation + 360 * (std::floor(from / 360) + static_cast<float>(m_Turns));
        return eng::tween::value<float>(
            from, to, static_cast<double>(m_SpinSeconds), [this](float angle) { Turn(angle); })
            .ease(eng::Ease::OutQuart)
            .bindTo(*this);
    }
    void Turn(float angle)
    {
        // The order matters: Stand()->Turn moves the wheel, so it must run even when the player
        // skips, and just the sound is left out.
        if (Stand() && Stand()->Turn(angle) && !IsSkipped())
            ISoundService::PlayNow(m_BulbAudio, SoundOf::Interface);
    }

    eng::Task<> ShowNewRound(bool hasWon)
    {
        if (hasWon) {
            Stand()->Celebrate();
            ISoundService::PlayNow(m_LegendaryWinAudio, SoundOf::Interface);
        }
        ShowBigWord(hasWon ? "GAME_WON" : "GAME_NEW_WHEEL");
        co_await Pause(1.4);
        const float from = Stand()->Rotation();
        const auto turn = [this](float angle) { Turn(angle); };
        // Speeds up for one and a half turns, so that the tiles are exchanged below when the wheel
        // is at its fastest.
        co_await Play(
            eng::tween::value<float>(from, from + 540, 0.4, turn).ease(eng::Ease::InQuad).bindTo(*this));
        if (!Game())
            co_return;
        ShowTiles(Game()->GetBoard().Tiles());
        ShowMoves(0);
        // Rests at the saved rotation plus whole turns. From 450 the ceiling of 1170 / 360 is 4,
        // so a saved 0 gives 1440, ahead of the 990 reached by then.
        const float end = Game()->Data().m_CurrentZRotation + 360 * std::ceil((from + 720) / 360);
        m_Settling
            = eng::tween::value<float>(from + 540, end, 0.7, turn).ease(eng::Ease::OutBack).bindTo(*this);
        // Nothing waits for this tween, so a skipped move has to finish it here.
        if (IsSkipped())
            m_Settling.complete();
    }
};

} // namespace Corvane
