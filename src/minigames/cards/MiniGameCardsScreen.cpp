#include "device/ISoundService.h"
#include "engine/data/Random.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Wait.h"
#include "minigames/cards/MiniGameCardsBehaviour.h"
#include "minigames/cards/TreasureCardWidget.h"
#include "minigames/core/MiniGameBaseScreen.h"
#include "ui/sceneries/IInputBlockingService.h"

namespace Corvane {

/// The Buried Cards: turn one, and hope for gold.
class MiniGameCardsScreen final : public MiniGameScreen<MiniGameCardsBehaviour> {
    DESCRIBED(MiniGameCardsScreen, MiniGameScreen<MiniGameCardsBehaviour>)
    FIELD(std::vector<eng::Handle<TreasureCardWidget>>, m_CardWidgets); // in the order of the board
    FIELD(std::vector<eng::Handle<eng::Object>>, m_MovesLeft);
    FIELD(float, m_HintSeconds) = 5; // of doing nothing
    FIELD(AudioActionSettingsId, m_FlipSound);
    FIELD(AudioActionSettingsId, m_CollectSound);
    FIELD(AudioActionSettingsId, m_MapSound);
    FIELD(AudioActionSettingsId, m_WinSound);
    double m_LastActionTime = 0;
    bool m_IsDealt = false; // since it was opened

    void Initialize(IContext& context) override
    {
        MiniGameBaseScreen::Initialize(context);
        for (const auto& card : m_CardWidgets)
            card->Clicked.add({this, &MiniGameCardsScreen::OnCardClicked});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_IsDealt = false;
        return MiniGameBaseScreen::OnSetupBeforeShow(dataDelivery);
    }
    void OnShow(bool isOnTop) override
    {
        MiniGameBaseScreen::OnShow(isOnTop);
        if (Game() && !std::exchange(m_IsDealt, true))
            eng::detach(DealFirst(Service<IInputBlockingService>().Block()));
        m_LastActionTime = eng::Time::current().seconds(eng::Clock::Game);
    }

    void ShowBoard() override
    {
        const std::vector<MiniGameCardValue>& cards = Game()->GetBoard().Cards();
        for (size_t i = 0; i < m_CardWidgets.size(); ++i)
            m_CardWidgets[i]->Show(cards[i]);
        ShowMap(cards);
        ShowMoves(CardsBoard::GetMovesUsed(cards));
    }
    void ShowMoves(int used)
    {
        const int left = Game()->Setting().m_MaxMoves - used;
        for (size_t i = 0; i < m_MovesLeft.size(); ++i)
            m_MovesLeft[i]->setActive(static_cast<int>(i) < left);
    }
    /// Once it's found, all but the best card step back.
    void ShowMap(const std::vector<MiniGameCardValue>& cards)
    {
        using Hint = TreasureCardWidget::Hint;
        const bool isFound = CardsBoard::IsMapFound(cards);
        for (size_t i = 0; i < m_CardWidgets.size() && isFound; ++i)
            if (!cards[i].IsTurned)
                m_CardWidgets[i]->SetHint(Game()->GetBoard().IsWinning(cards[i]) ? Hint::This : Hint::Other);
    }

    void OnUpdate(float time, bool isTopScreen) override
    {
        MiniGameBaseScreen::OnUpdate(time, isTopScreen);
        const double now = eng::Time::current().seconds(eng::Clock::Game);
        if (!isTopScreen || IsPlaying() || now < m_LastActionTime + static_cast<double>(m_HintSeconds))
            return;
        m_LastActionTime = now - 3; // the next one follows sooner
        const MiniGameCardsBehaviour* game = Game();
        const size_t card = eng::visualRandom().range(size_t{0}, m_CardWidgets.size());
        if (game && !Game()->GetBoard().Cards()[card].IsTurned)
            m_CardWidgets[card]->Wiggle();
    }

    // --- a move

    void OnCardClicked(TreasureCardWidget& card) { eng::detach(Flip(card)); }
    eng::Task<> Flip(TreasureCardWidget& card)
    {
        m_LastActionTime = eng::Time::current().seconds(eng::Clock::Game);
        MiniGameCardsBehaviour* game = Game();
        if (!game || IsPlaying())
            co_return;
        const auto widget
            = std::ranges::find_if(m_CardWidgets, [&](const auto& each) { return each == &card; });
        const auto place = static_cast<size_t>(widget - m_CardWidgets.begin());
        const int tickets = game->GetTickets();
        const std::optional<CardsBoard::Flip> flip = game->TryFlip(place);
        if (!flip) {
            if (!game->GetBoard().Cards()[place].IsTurned)
                m_Head->OpenMarket();
            co_return;
        }
        const eng::Subscription playing = StartPlaying();
        const bool isWin = flip->Ends == CardsBoard::Game::Won;
        m_Head->ShowTickets(tickets - 1);
        ISoundService::PlayNow(m_FlipSound, SoundOf::Interface);
        card.Turn(flip->Card, isWin);
        ShowMoves(CardsBoard::GetMovesUsed(flip->Cards));
        co_await Pause(0.52);
        if (!Game())
            co_return; // it has ended meanwhile
        if (flip->Card.CardType == ECardType::Reward) {
            card.SetTaken();
            ShowPrize(flip->Card.Reward, card.object().position(),
                isWin ? RaritySettingId() : flip->Card.Rarity); // a win has a word of its own
        }
        if (flip->Card.CardType != ECardType::None) // a blank one says nothing
            ISoundService::PlayNow(isWin                       ? m_WinSound
                    : flip->Card.CardType == ECardType::Reward ? m_CollectSound
                                                               : m_MapSound,
                SoundOf::Interface);
        if (flip->Ends == CardsBoard::Game::GoesOn)
            ShowMap(flip->Cards);
        else
            co_await DealAgain(*flip);
        co_await EndMove();
    }

    /// First players see where everything was.
    eng::Task<> DealAgain(const CardsBoard::Flip& flip)
    {
        if (flip.Ends == CardsBoard::Game::Won)
            ShowBigWord("GAME_WON");
        co_await Pause(0.9);
        for (size_t i = 0; i < m_CardWidgets.size(); ++i)
            if (!flip.Cards[i].IsTurned) {
                m_CardWidgets[i]->Turn(flip.Cards[i], false);
                if (Game() && !Game()->GetBoard().IsWinning(flip.Cards[i]))
                    m_CardWidgets[i]->SetHint(TreasureCardWidget::Hint::Other);
            }
        co_await Pause(2.2);
        for (const auto& card : m_CardWidgets)
            card->Gather();
        co_await Pause(0.5);
        if (!Game())
            co_return;
        ShowBoard();
        Deal();
        co_await Pause(DealSeconds);
        if (IsSkipped() && Game())
            ShowBoard();
    }
    eng::Task<> DealFirst(eng::Subscription input)
    {
        const eng::CancelToken life = eng::life(*this);
        Deal();
        co_await eng::delay(DealSeconds, eng::Clock::Game, life);
        input.end();
        if (Game())
            ShowMap(Game()->GetBoard().Cards()); // dealing has ended the best one's pulse
    }
    void Deal()
    {
        ISoundService::PlayNow(m_FlipSound, SoundOf::Interface);
        for (size_t i = 0; i < m_CardWidgets.size(); ++i)
            m_CardWidgets[i]->Deal(0.06 * static_cast<double>(i));
    }
    static constexpr double DealSeconds = 1.1;
};

} // namespace Corvane
