#include "core/Lifecycle.h"
#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "engine/ui/Tweens.h"
#include "events/eventery/EventData.h"
#include "minigames/core/MiniGamesService.h"
#include "minigames/core/RewardSlot.h"
#include "minigames/dice/MiniGameDiceBehaviour.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/PopIn.h"

namespace Corvane {

/// A game within the Dice Feast. It can only be left by playing it.
class DiceBonusScreen : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(DiceBonusScreen, SimpleScreen)
    FIELD(eng::Handle<GuiButton>, m_SpinButton);
    FIELD(eng::Handle<eng::Object>, m_Won); // the prize, in front of everything
    FIELD(eng::Handle<ItemSlotWidget>, m_Prize);

protected:
    FIELD(std::vector<eng::Handle<ItemSlotWidget>>, m_Tiles);
    FIELD(AudioActionSettingsId, m_RollAudio);
    FIELD(AudioActionSettingsId, m_TickAudio);
    FIELD(AudioActionSettingsId, m_WinAudio);

    virtual void Reset() = 0;
    virtual eng::Tween Turn(const DiceBoard::BonusSpin& spin) = 0;
    const DiceBonusSettings& Bonus() const { return *m_Bonus; }

private:
    void Initialize(IContext&) override { m_SpinButton->SetListener({this, &DiceBonusScreen::OnSpin}); }
    MiniGameDiceBehaviour* Game() const
    {
        return Service<MiniGamesService>().Find<MiniGameDiceBehaviour>(m_Event);
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Event = dataDelivery.Require<EventData>()->Event;
        m_Won->setActive(false);
        m_SpinButton->setInteractable(true);
        m_Bonus = Game() ? Game()->GetBoard().GetBonus() : nullptr;
        if (!m_Bonus)
            return eng::finished();
        const std::vector<InventoryItemCreateData> prizes = Game()->GetBoard().GetBonusTiles();
        for (size_t i = 0; i < m_Tiles.size(); ++i)
            ShowReward(*m_Tiles[i], prizes.at(i));
        Reset();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        m_BackBlock = Service<IInputBlockingService>().Block(IInputBlockingService::Blocks::BackOnly);
        if (!m_Bonus)
            Close();
    }
    void OnHide(bool, bool) override { m_BackBlock.end(); }
    void Close()
    {
        m_BackBlock.end();
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }

    void OnSpin() { eng::detach(Spin()); }
    eng::Task<> Spin()
    {
        const eng::Subscription blocked = Service<IInputBlockingService>().Block(); // prizes take taps
        const eng::CancelToken life = eng::life(*this);
        const std::optional<DiceBoard::BonusSpin> spin = Game() ? Game()->TrySpinBonus() : std::nullopt;
        if (!spin)
            co_return Close();
        m_SpinButton->setInteractable(false);
        ISoundService::PlayNow(m_RollAudio, SoundOf::Interface);
        co_await Turn(*spin).ended();
        life.throwIfCancelled();
        ISoundService::PlayNow(m_WinAudio, SoundOf::Interface);
        ShowReward(*m_Prize, spin->Reward);
        m_Won->setActive(true);
        PopIn(m_Prize->object());
        co_await eng::delay(1.5, eng::Clock::Game, life);
        Close();
    }

    EventeryEventSettingId m_Event;
    const DiceBonusSettings* m_Bonus = nullptr; // none: it has been played
    eng::Subscription m_BackBlock;
};

/// Prizes on a disc: the wheel and the roulette.
class DiceDiscScreen final : public DiceBonusScreen {
    DESCRIBED(DiceDiscScreen, DiceBonusScreen)
    FIELD(eng::Handle<eng::Object>, m_Disc); // its tiles lie clockwise, the first one on top
    FIELD(eng::Handle<eng::Object>, m_TopArrow);
    FIELD(int, m_Turns) = 6;
    float m_Angle = 0; // clockwise

    void Reset() override
    {
        m_Angle = 0; // the way back is no turn
        Show(0);
    }
    void Show(float angle)
    {
        const float step = 360.f / static_cast<float>(m_Tiles.size());
        if (std::floor((angle + step / 2) / step) != std::floor((m_Angle + step / 2) / step)) {
            ISoundService::PlayNow(m_TickAudio, SoundOf::Interface);
            eng::tween::kill(*m_TopArrow);
            m_TopArrow->setLocalAngles({0, 0, 4 + std::min(std::abs(angle - m_Angle), 25.f)});
            eng::tween::rotateLocal(*m_TopArrow, eng::Vec3(0), 0.16).ease(eng::Ease::OutBack);
        }
        m_Angle = angle;
        m_Disc->setLocalAngles({0, 0, -angle});
    }
    eng::Tween Turn(const DiceBoard::BonusSpin& spin) override
    {
        const float step = 360.f / static_cast<float>(m_Tiles.size());
        const float end = 360.f * static_cast<float>(m_Turns) - step * static_cast<float>(spin.Tile);
        return eng::tween::value<float>(m_Angle, end, 3, [this](float angle) { Show(angle); })
            .ease(eng::Ease::OutQuart)
            .bindTo(*this);
    }
};

/// Prizes on a reel, and beside it what multiplies them.
class DiceSlotScreen final : public DiceBonusScreen {
    DESCRIBED(DiceSlotScreen, DiceBonusScreen)
    FIELD(std::vector<eng::Handle<TextHandler>>, m_Multipliers);
    FIELD(float, m_TileHeight) = 200; // canvas units; more on a reel of few tiles
    FIELD(float, m_ShortestReel) = 720; // so that its tiles come round again out of sight
    std::vector<eng::Handle<TextHandler>> m_ShownMultipliers; // that the game has

    void Reset() override
    {
        m_ShownMultipliers.clear();
        for (const auto& multiplier : m_Multipliers) {
            const size_t i = m_ShownMultipliers.size();
            const bool isThere = i < Bonus().Multipliers.size();
            multiplier->object().setActive(isThere);
            if (!isThere)
                continue;
            multiplier->SetText("×" + std::to_string(Bonus().Multipliers[i].Factor));
            m_ShownMultipliers.push_back(multiplier);
        }
        ShowReel(m_Tiles, 0);
        ShowReel(m_ShownMultipliers, 0);
    }
    /// So many tiles have passed the window; they come round again.
    template <class Part> void ShowReel(const std::vector<eng::Handle<Part>>& reel, float passed) const
    {
        const auto count = static_cast<float>(reel.size());
        for (size_t i = 0; i < reel.size(); ++i) {
            float place = std::fmod(static_cast<float>(i) - passed, count);
            place += place < -count / 2 ? count : place > count / 2 ? -count : 0;
            eng::Rectangle::require(reel[i]->object())
                .setPosition({0, place * std::max(m_TileHeight, m_ShortestReel / count)});
        }
    }
    eng::Tween Turn(const DiceBoard::BonusSpin& spin) override
    {
        const auto end = [](size_t tile, size_t count, int rounds) {
            return static_cast<float>(tile + count * static_cast<size_t>(rounds));
        };
        const float prize = end(spin.Tile, m_Tiles.size(), 4);
        const float multiplier = end(spin.Multiplier, m_ShownMultipliers.size(), 10);
        const eng::Sequence all = eng::tween::sequence();
        all
            .append(eng::tween::value<float>(0, prize, 2.2,
                [this](float passed) {
                    ShowReel(m_Tiles, passed);
                }).ease(eng::Ease::OutCubic))
            .join(eng::tween::value<float>(0, multiplier, 3,
                [this](float passed) {
                    ShowReel(m_ShownMultipliers, passed);
                }).ease(eng::Ease::OutCubic))
            .bindTo(*this);
        if (!m_ShownMultipliers.empty() && Bonus().Multipliers[spin.Multiplier].Factor > 1)
            all.call([this, spin] { Fly(*m_ShownMultipliers[spin.Multiplier], *m_Tiles[spin.Tile]); })
                .interval(0.5)
                .call([tile = m_Tiles[spin.Tile], reward = spin.Reward] {
                    ShowReward(*tile, reward);
                    eng::tween::punchScale(tile->object(), eng::Vec3(0.5f), 0.4);
                })
                .interval(0.7);
        return all;
    }
    /// Out of its reel, which would clip it.
    void Fly(const TextHandler& multiplier, const ItemSlotWidget& tile)
    {
        eng::Object& copy = eng::copy(multiplier.object(), &object(), eng::KeepPlace::World);
        eng::tween::sequence()
            .append(eng::tween::scale(copy, 2.4f, 0.2))
            .append(eng::tween::scale(copy, 1, 0.3))
            .bindTo(copy);
        eng::tween::move(copy, tile.object().position(), 0.5)
            .ease(eng::Ease::InOutQuad)
            .onEnded([copy = eng::Handle(&copy)] { eng::destroy(copy); });
    }
};

} // namespace Corvane
