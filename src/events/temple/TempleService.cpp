#include "events/temple/TempleService.h"

#include "cards/IGameAttributeProviderService.h"
#include "engine/text/Texts.h"
#include "framework/ITimeCondition.h"
#include "framework/RegisterService.h"
#include "quests/IUserLevelData.h"
#include "shop/IPurchaseService.h"
#include "userdata/KnownRecords.h"
#include "userdata/time/TimeService.h"

namespace Corvane {

namespace {

const RegisterService<TempleService> Registered;

/// The temple has a new period that the player hasn't seen.
class WeeklyRotationChangedCommand final : public Condition {
    DESCRIBED(WeeklyRotationChangedCommand, Condition)

    bool Holds(const IContext& context) const override
    {
        return context.Service<TempleService>().HasNewPeriod();
    }
};

} // namespace

void TempleService::OnStart(IContext&)
{
    m_Settings = &Settings<TempleCommonSetting>();
    m_Data = &UserData<TempleData>();
    Service<IPurchaseService>().Delivered.add({this, &TempleService::OnDelivered});
}

std::span<DailyBlessingSlot> TempleService::Altars() const
{
    return KnownPlaces(m_Data->Slots, m_Settings->SlotProducts.size());
}

// --- time

void TempleService::UpdateBetweenRuns()
{
    const bool wasActive = std::exchange(m_IsActive, IsTrue(m_Settings->m_ActiveCondition.get(), Context()));
    if (!m_IsActive && !wasActive)
        return;
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    bool hasChanged = m_IsActive != wasActive;
    const eng::DateTime offersEnd
        = EndOfDay(m_Settings->m_AutomaticRefreshTimeCondition.get(), now, Context());
    if (m_Data->m_AutomaticRefreshEndTime.IsOver(now, offersEnd)) {
        OfferAnew(offersEnd);
        hasChanged = true;
    }
    if (!m_Settings->Periods.Follow(m_Data->m_WeeklyRotationEndTime, now)) {
        m_Data->m_WeeklyRotationEndTime = GetPeriodEnd();
        m_Data->HasNewPeriod = hasChanged = true;
    }
    for (DailyBlessingSlot& slot : Altars())
        if (slot.State == BlessingState::Active)
            hasChanged |= EndIfOver(slot, now);
    if (FillSlots() || hasChanged)
        Save();
}

/// What was lit by a clock that stood behind burns for its whole time from the first look by one that is
/// right.
bool TempleService::EndIfOver(DailyBlessingSlot& slot, eng::DateTime now) const
{
    bool hasChanged = false;
    if (slot.m_BlessingId.IsKnown()) {
        const eng::DateTime latest = now + slot.m_BlessingId->Duration;
        hasChanged = slot.m_EndTime.Limit(latest);
        if (Service<TimeService>().HasServerTime() && std::exchange(slot.IsByLateClock, false)) {
            slot.m_EndTime = latest;
            hasChanged = true;
        }
    }
    if (now < slot.m_EndTime)
        return hasChanged;
    slot.State = BlessingState::Expired;
    return true;
}

/// When the last ones have ended. Who has just bought a blessing keeps it, and finds a new offer behind it;
/// who is being asked whether to buy one gets that.
void TempleService::OfferAnew(eng::DateTime end)
{
    m_Data->m_AutomaticRefreshEndTime = end;
    if (!m_Settings->m_RefreshShopProductSettingsId.IsEmpty())
        Service<IPurchaseService>().RemoveProductTierResetTime(m_Settings->m_RefreshShopProductSettingsId);
    for (DailyBlessingSlot& slot : Altars()) {
        slot.RefreshCount = 0;
        slot.ShouldRefresh = true;
    }
    m_Data->HasNewOffers |= FillSlots();
}

bool TempleService::FillSlots()
{
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    const int period = m_Settings->Periods.At(now).Index;
    const std::span<DailyBlessingSlot> altars = Altars();
    bool hasNew = false;
    for (size_t i = 0; i < altars.size(); ++i) {
        DailyBlessingSlot& slot = altars[i];
        if (slot.State == BlessingState::Active
            || Service<IPurchaseService>().IsBeingBought(m_Settings->SlotProducts[i])
            || !std::exchange(slot.ShouldRefresh, false))
            continue;
        slot.m_BlessingId = m_Settings->GetDailyBlessing(i, period + slot.RefreshCount, now.weekday());
        slot.State = slot.m_BlessingId.IsEmpty() ? BlessingState::Empty : BlessingState::Ready;
        hasNew = true;
    }
    return hasNew;
}

void TempleService::Save()
{
    m_Data->Save();
    Service<IGameAttributeProviderService>().RebuildAttributeProviders();
    Changed.tell();
}

// --- what players pay for

void TempleService::OnDelivered(const ShopProductSettingsId& product)
{
    if (product == m_Settings->m_RefreshShopProductSettingsId) {
        for (DailyBlessingSlot& slot : Altars()) {
            ++slot.RefreshCount;
            slot.ShouldRefresh |= slot.State != BlessingState::Active;
        }
        FillSlots();
        Save();
    }
    const std::span<DailyBlessingSlot> altars = Altars();
    for (size_t i = 0; i < altars.size(); ++i)
        if (product == m_Settings->SlotProducts[i])
            Bless(altars[i]);
}

bool TempleService::HasOtherOffers() const
{
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    const int period = m_Settings->Periods.At(now).Index;
    const std::span<const DailyBlessingSlot> altars = Altars();
    for (size_t i = 0; i < altars.size(); ++i) {
        const DailyBlessingSlot& slot = altars[i];
        if (slot.State == BlessingState::Expired)
            return true; // it can be lit again
        if (slot.State != BlessingState::Active
            && !(m_Settings->GetDailyBlessing(i, period + slot.RefreshCount + 1, now.weekday())
                == slot.m_BlessingId))
            return true;
    }
    return false;
}

void TempleService::Bless(DailyBlessingSlot& slot)
{
    if (!slot.m_BlessingId.IsValid())
        return;
    slot.State = BlessingState::Active;
    slot.m_EndTime = Service<ITimeService>().UtcNow() + slot.m_BlessingId->Duration;
    slot.IsByLateClock = !Service<TimeService>().HasServerTime();
    Save();
}

// --- what is in force

void TempleService::AddAttributes(IRegisterGroupAttributes& player) const
{
    if (!IsActive())
        return;
    const int level = UserData<IUserLevelData>().GetLevel();
    if (const WeeklyBlessing* weekly = GetWeeklyBlessing())
        player.RegisterGroupAttributes(weekly->m_AttributeProviderSetting, level);
    for (const DailyBlessingSlot& slot : Altars())
        if (slot.State == BlessingState::Active && slot.m_BlessingId.IsValid())
            player.RegisterGroupAttributes(slot.m_BlessingId->m_AttributeProviderSetting, level);
}

const WeeklyBlessing* TempleService::GetWeeklyBlessing() const
{
    if (!IsActive())
        return nullptr;
    return m_Settings->GetWeeklyBlessing(m_Settings->Periods.At(Service<ITimeService>().UtcNow()).Index);
}

eng::DateTime TempleService::GetPeriodEnd() const
{
    return m_Settings->Periods.At(Service<ITimeService>().UtcNow()).End;
}

int TempleService::GetActiveCount() const
{
    return static_cast<int>(std::ranges::count(Altars(), BlessingState::Active, &DailyBlessingSlot::State))
        + (GetWeeklyBlessing() ? 1 : 0);
}

// --- news

bool TempleService::HasNews() const
{
    return IsActive() && (m_Data->HasNewOffers || m_Data->HasNewPeriod);
}

void TempleService::MarkSeen()
{
    if (!m_Data->HasNewOffers && !m_Data->HasNewPeriod)
        return;
    m_Data->HasNewOffers = m_Data->HasNewPeriod = false;
    m_Data->Save();
    Changed.tell();
}

// --- in the calendar

void TempleService::AddCalendarEvents(
    eng::DateTime from, eng::DateTime to, std::vector<EventCalendarInfo>& events) const
{
    const auto& time = Service<ITimeService>();
    const eng::TimeSpan offset = time.Now() - time.UtcNow();
    for (RepeatingPeriod::Span period = m_Settings->Periods.At(from - offset); period.Start + offset < to;
        period = m_Settings->Periods.At(period.End)) {
        const WeeklyBlessing* blessing = m_Settings->GetWeeklyBlessing(period.Index);
        if (!blessing)
            continue;
        EventCalendarInfo info;
        info.Type = m_Settings->m_CalendarGroup;
        info.Place = eng::translate("TEMPLE_TITLE");
        info.Name = blessing->BlessingName.GetTranslation();
        info.Description = blessing->GetPower() + " " + blessing->BlessingDescription.GetTranslation();
        info.Icon = blessing->BlessingIcon;
        info.Banner = m_Settings->m_CalendarBanner;
        info.Start = period.Start + offset;
        info.End = period.End + offset;
        info.IsUnlocked = m_IsActive;
        if (m_Settings->m_CalendarUnlockCondition.IsValid())
            info.Unlock = m_Settings->m_CalendarUnlockCondition->Translation();
        info.Scenery = m_Settings->m_TempleScenery;
        if (info.Start <= time.Now() && time.Now() < info.End) {
            info.IsNew = HasNews(); // nothing free waits here
            info.Fact = HasNews() ? eng::translate("TEMPLE_NEWS") : info.Name;
        }
        events.push_back(std::move(info));
    }
}

} // namespace Corvane
