#pragma once

#include "castle/campaign/CastleService.h"

namespace Corvane {

class ICampaignMap;

/// What the last victories have changed, until the map on the hub has shown it.
class CampaignNews final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    void RegisterMap(ICampaignMap& map) { m_Map = &map; }
    void UnregisterMap() { m_Map = nullptr; } // the hub isn't shown: what it was to show waits

    bool HasStage() const { return m_HasStage; } // one was opened
    eng::Task<> ShowStage();
    bool HasChests() const { return m_LastWin.Before != m_LastWin.After && !m_WereChestsShown; }
    eng::Task<> ShowChests();
    bool HasAct() const { return m_HasAct; }
    eng::Task<> ShowAct(); // the player may go there at once

    const StageWin& LastWin() const { return m_LastWin; }
    /// Whether the last victory was there, the hub has shown the stage that it opened, and no chest is left
    /// of those that it shows. Only until it has led the player on from there: who goes back has a reason.
    bool IsDoneWith(const StageSettingId& stage) const;
    void SetLedOn() { m_HasLedOn = true; }

private:
    void OnWon(const StageWin& win);
    void OnActOpened() { m_HasAct = true; }

    ICampaignMap* m_Map = nullptr;
    StageWin m_LastWin;
    bool m_HasStage = false, m_WereChestsShown = false, m_HasAct = false, m_HasLedOn = false;
};

} // namespace Corvane
