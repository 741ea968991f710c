#pragma once

#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "inventory/RewardInfo.h"
#include "minigames/core/MiniGameBaseSettings.h"
#include "minigames/core/MiniGameDataBase.h"
#include "minigames/core/MiniGameRewards.h"

#include <optional>

namespace Corvane {

/// What all minigames have in common while their event runs: tickets, and chests for wins. Each adds its own
/// moves. A move pays, changes the board and grants in one call, hence in one save: screens only show what
/// has already happened, and may be left or killed at any time.
class BaseMiniGameBehaviour : public BaseEventeryEventBehaviour {
public:
    const MiniGameBaseSettings& BaseSettings() const;
    virtual MiniGameDataBase& BaseData() const = 0;

    int GetTickets() const;
    virtual int GetProgress() const { return BaseData().GetChestBarProgress(); } // that chests count
    void SetScreenOpenData(); // the player has seen it
    virtual void OpenBoard()
        = 0; // anew from what is saved: heroes that were won since then are among its prizes

    // Chests by their places in the settings.
    bool IsVipOnly(size_t chest) const; // it waits for a pass that the player lacks
    bool CanClaimBigReward(size_t chest) const
    {
        return BaseData().Chests().CanClaim(chest, IsEarned(chest));
    }
    std::optional<RewardInfo> ClaimBigReward(size_t chest); // none: it isn't due
    ItemList GetChestRewards(size_t chest) const; // for this player
    bool HasCastleToWin() const; // one that the player lacks

    int GetClaimableQuestCount() const;
    bool IsFreeTicketAvailable() const;
    EventNews GetNews() const override;
    std::string GetFact() const override;

protected:
    bool IsEarned(size_t chest) const; // by wins, and a VIP pass where it takes one
    bool PayTickets(int count); // false: there are too few, and nothing has changed
    void Grant(const ItemList& rewards); // and saves the board's change with them
    std::vector<HeroCard> GetHeroCards() const;

    void OnEnded() override; // tells analytics
};

/// A minigame with a board, which is made from the saved data when somebody first looks at it.
template <class SettingClass, class DataClass, class Board>
class MiniGameBehaviour : public EventBehaviour<SettingClass, DataClass, BaseMiniGameBehaviour> {
public:
    MiniGameDataBase& BaseData() const final { return this->Data(); }
    void OpenBoard() final { m_Board.reset(); }
    Board& GetBoard()
    {
        if (!m_Board) {
            if constexpr (std::is_constructible_v<Board, const SettingClass&, DataClass&>)
                m_Board.emplace(this->Setting(), this->Data());
            else
                m_Board.emplace(this->Setting(), this->Data(), this->GetHeroCards());
            this->Save(); // a new one has its seed from now on
        }
        return *m_Board;
    }

private:
    std::optional<Board> m_Board;
};

} // namespace Corvane
