#pragma once

#include "abilities/attributes/IAttributeSource.h"
#include "battle/run/BetweenRuns.h"
#include "engine/objects/Callback.h"
#include "events/calendar/ICalendarSource.h"
#include "events/temple/TempleData.h"

#include <span>

namespace Corvane {

/// Blesses the player's side: one blessing a period for nothing, and one on each altar that he pays for. They
/// begin and end between battles, never in one.
class TempleService final : public IAttributeSource, public ICalendarSource, public BetweenRuns {
public:
    void OnStart(IContext& context) override;
    void AddAttributes(IRegisterGroupAttributes& player) const override;
    void AddCalendarEvents(
        eng::DateTime from, eng::DateTime to, std::vector<EventCalendarInfo>& events) const override;

    bool IsActive() const { return m_IsActive; }
    const WeeklyBlessing* GetWeeklyBlessing() const; // of this period; none while the temple is closed
    eng::DateTime GetPeriodEnd() const; // UTC
    std::span<const DailyBlessingSlot> GetSlots() const { return Altars(); }
    eng::DateTime GetNextOffers() const { return m_Data->m_AutomaticRefreshEndTime; } // UTC
    int GetActiveCount() const; // of all blessings, that of the period too
    bool HasOtherOffers() const; // if the player pays for them; one that has burnt out counts, too
    int GetBlessingCount() const { return static_cast<int>(Altars().size()) + 1; } // at most

    bool HasNews() const; // offers or a period that the player hasn't looked at
    bool HasNewPeriod() const { return IsActive() && m_Data->HasNewPeriod; }
    void MarkSeen();
    eng::Notice<> Changed;

private:
    void UpdateBetweenRuns() override;
    void OnDelivered(const ShopProductSettingsId& product);
    std::span<DailyBlessingSlot> Altars() const; // those that the settings have
    bool EndIfOver(DailyBlessingSlot& slot, eng::DateTime now) const;
    void OfferAnew(eng::DateTime end);
    void Bless(DailyBlessingSlot& slot);
    bool FillSlots();
    void Save();

    const TempleCommonSetting* m_Settings = nullptr;
    TempleData* m_Data = nullptr;
    bool m_IsActive = false; // not before all services have started: its condition may ask each of them
};

} // namespace Corvane
