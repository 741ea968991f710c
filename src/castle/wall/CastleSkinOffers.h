#pragma once

#include "castle/CastleIds.h"
#include "castle/wall/CastleSkinSetting.h"
#include "framework/UsesContext.h"

#include <functional>

namespace Corvane {

/// When players can get a skin that belongs to a live event.
struct CastleSkinEventData {
    bool IsBought = false, IsEventRunning = false, IsEventPlanned = false, IsEventLastChance = false;
    eng::DateTime StartTime, EndTime, LastChanceTime, TimeNow;
};

/// What the page of the castle's skins shows: those that the player has or can get at this time of the year.
class CastleSkinOffers final : public UsesContext {
public:
    /// In the order of the page. Without a filter all of them.
    using Filter = std::function<bool(const CastleSkinSettingsId&)>;
    std::vector<CastleSkinSettingsId> GetSkins(const Filter& filter = {}) const;
    CastleSkinEventData GetEventData(const CastleSkinLiveOpsSetting& skin) const;

    bool HasNews() const;
    bool IsNew(const CastleSkinSettingsId& skin) const;
    void MarkSeen(); // all that are offered now: others get their badge when they come

private:
    bool IsOffered(const CastleSkinSetting& skin) const;
    void KeepCurrentEvents(std::vector<CastleSkinSettingsId>& skins) const;
    eng::DateTime EventStart(const CastleSkinSetting& skin) const; // for ever without one
};

} // namespace Corvane
