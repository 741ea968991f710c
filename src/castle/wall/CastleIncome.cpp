#include "castle/wall/CastleIncome.h"

#include "abilities/loot/RollTableService.h"
#include "castle/wall/WallData.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"
#include "offers/IVipSystemService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

constexpr std::array AllKinds = {IncomeKind::Coins, IncomeKind::Scrolls, IncomeKind::Cards};
constexpr eng::TimeSpan Hour(eng::TimeSpan::TicksPerHour);

template <class Value>
const Value& Of(IncomeKind kind, const Value& coins, const Value& scrolls, const Value& cards)
{
    return kind == IncomeKind::Coins ? coins : kind == IncomeKind::Scrolls ? scrolls : cards;
}

int AmountAt(const CastleLevelCost& level, IncomeKind kind)
{
    return Of(
        kind, level.m_CoinGenerationAmount, level.m_ScrollGenerationAmount, level.m_CardGenerationAmount);
}

} // namespace

CastleIncome::CastleIncome(WallData& data, IContext& context)
    : m_Data(data)
    , m_Common(*context.Settings().Require<CastleCommonSetting>())
    , m_Inventory(context.Service<IInventoryController>())
    , m_TimeService(context.Service<ITimeService>())
    , m_Rolls(context.Service<RollTableService>())
    , m_VipSystemService(context.Service<IVipSystemService>())
{
}

int& CastleIncome::Stored(IncomeKind kind) const
{
    CastleStores& stores = m_Data.m_Stores;
    return kind == IncomeKind::Coins  ? stores.Coins
        : kind == IncomeKind::Scrolls ? stores.Scrolls
                                      : stores.Cards;
}

Deadline& CastleIncome::NextHour(IncomeKind kind) const
{
    return kind == IncomeKind::Coins  ? m_Data.m_NextCoinTime
        : kind == IncomeKind::Scrolls ? m_Data.m_NextScrollTime
                                      : m_Data.m_NextCardTime;
}

const ICastleGenerationSettings& CastleIncome::Rates() const
{
    const auto* pass = m_VipSystemService.GetEffect<ICastleGenerationSettings>();
    return pass ? *pass : m_Common;
}

int CastleIncome::HourlyAmount(IncomeKind kind, int levelsAhead) const
{
    const int amount = AmountAt(m_Common.GetLevel(m_Data.m_Levels.Castle + levelsAhead), kind);
    return amount
        + static_cast<int>(
            std::ceil(Rates().GetResourceBonusPercentage() / 100 * static_cast<float>(amount)));
}

int CastleIncome::Capacity(IncomeKind kind) const
{
    const ICastleGenerationSettings& rates = Rates();
    const eng::TimeSpan span
        = Of(kind, rates.GetCoinRegenRate(), rates.GetScrollRegenRate(), rates.GetCardRegenRate());
    return HourlyAmount(kind) * static_cast<int>(span.ticks() / eng::TimeSpan::TicksPerHour);
}

// --- making

bool CastleIncome::Tick()
{
    bool changed = false;
    for (const IncomeKind kind : AllKinds)
        changed |= Tick(kind, m_TimeService.UtcNow());
    if (changed)
        m_Data.Save();
    return changed;
}

bool CastleIncome::Tick(IncomeKind kind, eng::DateTime now)
{
    constexpr eng::DateTime Stopped = eng::DateTime::min();
    Deadline& next = NextHour(kind);
    int& stored = Stored(kind);
    const int capacity = Capacity(kind);
    if (stored >= capacity) { // a pass that raised it may have ended
        const bool wasRunning = next != Stopped;
        next = Stopped;
        return wasRunning;
    }
    if (next == Stopped) {
        next = now + Hour;
        return true;
    }
    if (next.Limit(now + Hour))
        return true;
    if (now <= next)
        return false;
    const int64_t hours = (now - next).ticks() / eng::TimeSpan::TicksPerHour + 1;
    stored = static_cast<int>(std::min<int64_t>(stored + hours * HourlyAmount(kind), capacity));
    next = stored == capacity ? Stopped : next + eng::TimeSpan(hours * eng::TimeSpan::TicksPerHour);
    return true;
}

// --- asking

CastleResourceWidgetData CastleIncome::GetResourceData(IncomeKind kind) const
{
    const int now = HourlyAmount(kind), next = HourlyAmount(kind, 1);
    return {Of(kind, m_Common.m_CoinIcon, m_Common.m_ScrollIcon, m_Common.m_CardIcon), now,
        std::max(next - now, 0), Stored(kind), Capacity(kind)};
}

float CastleIncome::GetTotalRewardProgress() const
{
    int stored = 0, capacity = 0;
    for (const IncomeKind kind : AllKinds) {
        stored += Stored(kind);
        capacity += Capacity(kind);
    }
    return capacity > 0 ? static_cast<float>(stored) / static_cast<float>(capacity) : 0;
}

bool CastleIncome::HasNothingToClaim() const
{
    return std::all_of(
        AllKinds.begin(), AllKinds.end(), [this](IncomeKind kind) { return Stored(kind) == 0; });
}

eng::DateTime CastleIncome::GetNextTime() const
{
    eng::DateTime next = eng::DateTime::max();
    for (const IncomeKind kind : AllKinds)
        if (Stored(kind) < Capacity(kind))
            next = std::min<eng::DateTime>(next, NextHour(kind));
    return next;
}

eng::DateTime CastleIncome::GetTimeUntilFull() const
{
    eng::DateTime last;
    for (const IncomeKind kind : AllKinds) {
        const int amount = HourlyAmount(kind);
        const int missing = std::max(Capacity(kind) - Stored(kind) - amount, 0); // after the hour that runs
        const int hours = amount > 0 ? (missing + amount - 1) / amount : 0;
        last = std::max(last, NextHour(kind) + eng::TimeSpan(hours * eng::TimeSpan::TicksPerHour));
    }
    return last;
}

// --- claiming

RewardInfo CastleIncome::ClaimResources()
{
    ItemList rewards;
    if (const int coins = Stored(IncomeKind::Coins); coins > 0)
        rewards.push_back({m_Common.m_CoinItem, coins});
    Roll(m_Common.m_ScrollRollTable, Stored(IncomeKind::Scrolls), rewards);
    Roll(m_Common.m_CardRollTable, Stored(IncomeKind::Cards), rewards);
    m_Data.m_Stores = {};
    for (const IncomeKind kind : AllKinds)
        NextHour(kind) = m_TimeService.UtcNow() + Hour;
    m_Data.MarkAsDirty(); // with the grant in one save: a crash can't pay twice
    return m_Inventory.ClaimReward(rewards, {"generator", "castle_income"});
}

void CastleIncome::Roll(const RollTableSettingId& table, int count, ItemList& rewards) const
{
    if (table.IsEmpty() || count <= 0)
        return;
    const ItemList rolled = m_Rolls.GetItems(table, {.Count = count});
    rewards.insert(rewards.end(), rolled.begin(), rolled.end());
}

void CastleIncome::FinishIdleReward()
{
    for (const IncomeKind kind : AllKinds) {
        Stored(kind) = std::max(Stored(kind), Capacity(kind));
        NextHour(kind) = eng::DateTime::min();
    }
    m_Data.Save();
}

} // namespace Corvane
