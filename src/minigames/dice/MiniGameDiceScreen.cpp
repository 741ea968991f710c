#include "core/ui/ImageExtensions.h"
#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Palette.h"
#include "engine/text/PlayerFormat.h"
#include "engine/text/Texts.h"
#include "minigames/core/MiniGameBaseScreen.h"
#include "minigames/dice/DiceTable.h"
#include "minigames/dice/MiniGameDiceBehaviour.h"
#include "offers/OfferEntryWidget.h"
#include "offers/special/SpecialOfferService.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

/// How tiles of one type look.
struct DiceTileLook {
    DESCRIBED(DiceTileLook)
    FIELD(EDiceGameTileType, Type) = EDiceGameTileType::None;
    FIELD(std::string, Hue) = "cream-light";
    FIELD(eng::AssetAddress, Icon); // of those without a sure reward
};

/// What a tile of the board gives. It lies over it.
class DiceTileWidget final : public eng::Component {
    DESCRIBED(DiceTileWidget, eng::Component)
    FIELD(eng::Handle<eng::Image>, m_CurrencyIcon);
    FIELD(eng::Handle<TextHandler>, m_ValueText);

public:
    void SetReward(const InventoryItemCreateData& reward, const DiceTileLook& look)
    {
        const bool isSure = !reward.Sid.IsEmpty();
        const std::string text = isSure ? FlyOverDamageFormatter::Format(reward.Count) : "";
        const bool isNew = text != m_ValueText->GetText();
        m_ValueText->SetText(text);
        eng::detach(LoadSprite(m_CurrencyIcon, isSure ? reward.Sid->ItemIcon() : look.Icon));
        auto& icon = eng::Rectangle::require(m_CurrencyIcon->object());
        icon.setSize(eng::Vec2(isSure ? 74 : 96));
        icon.setPosition({0, isSure ? 20 : 4});
        if (isNew && isSure)
            eng::tween::punchScale(m_ValueText->object(), eng::Vec3(0.3f), 0.35);
    }
};

/// The Dice Feast: throw, walk, and see where you stop.
class MiniGameDiceScreen final : public MiniGameScreen<MiniGameDiceBehaviour> {
    DESCRIBED(MiniGameDiceScreen, MiniGameScreen<MiniGameDiceBehaviour>)
    FIELD(std::vector<eng::Handle<DiceTileWidget>>, m_DiceTiles);
    FIELD(std::vector<DiceTileLook>, m_Looks);
    FIELD(float, m_GoldFrom) = 250; // points for which a tile is golden, at the lowest bet
    FIELD(eng::Handle<GuiButton>, m_PlayButton); // a long press throws again and again
    FIELD(eng::Handle<GuiButton>, m_BetButton);
    FIELD(eng::Handle<TextHandler>, m_BetText);
    FIELD(eng::Handle<GuiButton>, m_OpenMarketButton);
    FIELD(ScenerySettingId, m_ExchangeScenery);
    FIELD(eng::Handle<OfferEntryWidget>, m_MiniOfferWidget);
    FIELD(eng::Handle<TextHandler>, m_StepsText); // still to go, above the token
    FIELD(float, m_Speed) = 3; // tiles a second
    FIELD(AudioActionSettingsId, m_DiceThrowAudio);
    FIELD(AudioActionSettingsId, m_LandSound);
    FIELD(AudioActionSettingsId, m_FinalLandSound);
    bool m_ThrowsOn = false; // by itself, once a chest is open
    bool m_IsBonusOpen = false;

    eng::Handle<DiceTable> Table() const { return Model<DiceTable>(); }

    void Initialize(IContext& context) override
    {
        MiniGameBaseScreen::Initialize(context);
        m_PlayButton->SetListener({this, &MiniGameDiceScreen::OnThrow});
        m_BetButton->SetListener({this, &MiniGameDiceScreen::OnChangeBet});
        m_OpenMarketButton->SetListener({this, &MiniGameDiceScreen::OnExchange});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_ThrowsOn = false; // the last visit may have ended under another page
        return MiniGameBaseScreen::OnSetupBeforeShow(dataDelivery);
    }
    void OnShow(bool isOnTop) override
    {
        MiniGameBaseScreen::OnShow(isOnTop);
        Follow(OfferMessages::SPECIAL_OFFER_CHANGED, {this, &MiniGameDiceScreen::ShowOffer});
    }
    void ShowOffer()
    {
        if (Game())
            m_MiniOfferWidget->ShowFirst(Game()->Setting().m_SpecialOffers);
    }
    void OnComeToTop() override
    {
        MiniGameBaseScreen::OnComeToTop();
        ShowBet(); // a bonus game may have taken the last dice
        OpenBonus(); // one that waits since the game was closed
        if (std::exchange(m_ThrowsOn, false))
            m_PlayButton->StartAutoplay();
    }
    void OnBeforeHide(bool, bool) override
    {
        m_ThrowsOn = m_PlayButton->AutoplayActive();
        m_PlayButton->StopAutoplay();
    }

    // --- what is seen

    void ShowBoard() override
    {
        m_StepsText->SetText("");
        Table()->PlaceToken(Game()->GetBoard().GetTile());
        ShowBet();
    }
    const DiceTileLook& LookOf(EDiceGameTileType type) const
    {
        for (const DiceTileLook& look : m_Looks)
            if (look.Type == type)
                return look;
        static const DiceTileLook none;
        return none;
    }
    void ShowBet()
    {
        const DiceBoard& board = Game()->GetBoard();
        m_BetText->SetText(std::to_string(board.GetBet()) + "×");
        m_Head->SetPrice(board.GetBet());
        m_Head->ShowTickets(Game()->GetTickets());
        for (size_t i = 0; i < m_DiceTiles.size(); ++i) {
            const auto tile = static_cast<int>(i);
            const EDiceGameTileType type = board.GetTileType(tile);
            const InventoryItemCreateData reward = board.GetReward(tile);
            const bool isGolden = type == EDiceGameTileType::ScoreReward
                && static_cast<float>(reward.Count) >= m_GoldFrom * static_cast<float>(board.GetBet());
            Table()->SetTile(i, eng::paletteColour(isGolden ? "gold" : LookOf(type).Hue));
            m_DiceTiles[i]->SetReward(reward, LookOf(type));
        }
    }

    void lateUpdate() override // the token has moved by then
    {
        if (!Table())
            return;
        PutAt(m_StepsText->object(), Table()->HeadOnScreen());
        for (size_t i = 0; i < m_DiceTiles.size(); ++i) {
            eng::Object& tile = m_DiceTiles[i]->object();
            PutAt(tile, Table()->TileOnScreen(i));
            tile.setLocalScale(eng::Vec3(Table()->RoomForLabel(i)));
        }
    }

    // --- buttons

    void OnChangeBet()
    {
        if (!Game() || IsPlaying())
            return;
        Game()->ChangeBet();
        ShowBet();
    }
    void OnExchange() { Service<ISceneryService>().Show(m_ExchangeScenery, {EventData(Event())}); }
    void OpenBonus()
    {
        if (!m_IsBonusOpen && Game() && Game()->GetBoard().GetBonus())
            eng::detach(ShowBonus(Game()->GetBoard().GetBonus()->Scenery));
    }
    eng::Task<> ShowBonus(ScenerySettingId scenery)
    {
        m_IsBonusOpen = true;
        eng::Subscription open([self = eng::Handle<MiniGameDiceScreen>(this)] {
            if (self)
                self->m_IsBonusOpen = false;
        });
        const eng::CancelToken life = eng::life(*this);
        co_await Service<ISceneryService>().Show(scenery, {EventData(Event())}).WaitForHide();
        life.throwIfCancelled();
        open.end();
        if (IsOnTop())
            OpenBonus(); // it was left without a spin
    }

    // --- a throw

    void OnThrow() { eng::detach(Throw()); }
    void OnSkip() override
    {
        m_PlayButton->StopAutoplay(); // first: the end of the move may open the chests' page
        MiniGameBaseScreen::OnSkip();
    }
    eng::Task<> Throw()
    {
        MiniGameDiceBehaviour* game = Game();
        if (!game || IsPlaying() || !IsOnTop() || game->GetBoard().GetBonus())
            co_return;
        const int left = game->GetTickets() - game->GetBoard().GetBet();
        const std::optional<DiceBoard::Throw> thrown = game->TryThrow();
        if (!thrown) {
            if (m_PlayButton->AutoplayActive())
                Service<IFlyOverManager>().Hint(eng::formatForPlayer(
                    eng::translate("GAME_NO_MORE"), game->BaseSettings().m_CurrencySettingId->GetItemName()));
            else
                m_Head->OpenMarket();
            m_PlayButton->StopAutoplay();
            co_return;
        }
        const eng::Subscription playing = StartPlaying();
        m_Head->ShowTickets(left);
        ISoundService::PlayNow(m_DiceThrowAudio, SoundOf::Interface);
        co_await Play(Table()->Throw(thrown->Dice));
        co_await Walk(*thrown);
        for (size_t i = 0; i < thrown->Rewards.size(); ++i) {
            if (i > 0)
                co_await Pause(0.7);
            ShowPrize(thrown->Rewards[i], m_DiceTiles[static_cast<size_t>(thrown->To)]->object().position());
        }
        co_await Pause(0.35);
        if (!Game())
            co_return;
        ShowBet();
        co_await EndMove();
        OpenBonus();
    }

    eng::Task<> Walk(DiceBoard::Throw thrown)
    {
        const int steps = thrown.Dice.x + thrown.Dice.y, tiles = Table()->TileCount();
        for (int step = 1; step <= steps; ++step) {
            m_StepsText->SetText(std::to_string(steps - step + 1));
            eng::tween::complete(m_StepsText->object());
            eng::tween::punchScale(m_StepsText->object(), eng::Vec3(0.35f), 0.25);
            const int tile = (thrown.From + step) % tiles;
            const DiceTable::Gait gait = step == steps ? DiceTable::Gait::Cheer : DiceTable::Gait::Walk;
            co_await Play(Table()->Step(tile, 1 / static_cast<double>(m_Speed), gait));
            if (!IsSkipped())
                ISoundService::PlayNow(step == steps ? m_FinalLandSound : m_LandSound, SoundOf::Interface);
            Table()->Land(tile);
        }
        m_StepsText->SetText("");
        Table()->Flash(static_cast<size_t>(thrown.To));
        for (int away = 0; away < 3; ++away) // a wave runs from where it lands
            for (const int tile : {thrown.To - away, thrown.To + away})
                Table()->Press(tile, 0.4f * (1 - static_cast<float>(away) / 3), 0.1 * away);
    }
};

} // namespace Corvane
