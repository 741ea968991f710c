/*
 * Shows a currency's count and rolls it up when more arrives. Refresh compares what has arrived
 * with what is shown and either writes it at once or sets a speed, and OnUpdate then moves the
 * number until it gets there. What is still flying towards the counter isn't counted yet.
 */
#include "inventory/widgets/CurrencyCounterWidget.h"

#include "core/ui/ImageExtensions.h"
#include "engine/tasks/Time.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/IInventoryController.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/sceneries/ISceneryService.h"

#include <climits>

namespace Corvane {

void CurrencyCounterWidget::SetItem(const ItemSettingsID& item)
{
    m_Id = item;
    eng::detach(LoadSprite(m_Icon, item->ItemIcon()));
}

void CurrencyCounterWidget::OnShow(bool)
{
    if (m_Id.IsEmpty() && object().isActive()) // a page's top may need fewer
        eng::logError("counts nothing: it has no m_Id", this);
    auto& flyovers = Service<CurrencyFlyoverService>();
    flyovers.AddTarget(m_Id, object());
    // Below 0 means that nothing has been shown, so the next Refresh writes the count without
    // rolling.
    m_Shown = -1;
    m_Speed = 0;
    Follow(flyovers.Changed, {this, &CurrencyCounterWidget::Refresh});
    Follow(InventoryMessages::ITEM_CHANGE, {this, &CurrencyCounterWidget::Refresh});
}

void CurrencyCounterWidget::OnHide(bool, bool)
{
    Service<CurrencyFlyoverService>().RemoveTarget(object());
}

TooltipScreenSceneryData CurrencyCounterWidget::Explain() const
{
    return TooltipScreenSceneryData::Of(m_Id);
}

void CurrencyCounterWidget::Refresh()
{
    // With 100 held and 30 still flying here, 70 have arrived.
    const int arrived = std::max(0,
        Service<IInventoryController>().GetItemsCountByID(m_Id)
            - Service<CurrencyFlyoverService>().GetFlying(object()));
    // An unchanged count leaves a running roll alone; a new speed from the smaller rest would slow
    // it down. The exchange stores the new count in either case.
    if (arrived == std::exchange(m_Arrived, arrived) && m_Speed > 0)
        return;
    if (m_Shown < 0 || arrived <= m_Shown)
        return Show(arrived);
    // Just a roll that starts from rest waits; more gains on the way don't hold it up again.
    if (m_Speed == 0)
        m_Pause = m_PauseSeconds;
    // From 70 to 100 in 0.5 seconds makes 60 a second.
    m_Speed = (arrived - m_Shown) / static_cast<double>(m_RollSeconds);
}

void CurrencyCounterWidget::OnUpdate(float, bool)
{
    // The pause doesn't run down meanwhile either.
    if (m_Speed == 0 || Service<ISceneryService>().IsProcessRunning()) // that screen may show the gain first
        return;
    const float seconds = eng::realFrameTime();
    m_Pause -= seconds;
    // The smaller value keeps a long frame from overshooting what has arrived.
    if (m_Pause <= 0)
        Show(std::min<double>(m_Arrived, m_Shown + m_Speed * static_cast<double>(seconds)));
}

int CurrencyCounterWidget::GetLimit() const
{
    return Service<IInventoryController>().GetMaxLimit(m_Id).first;
}

void CurrencyCounterWidget::Show(double count)
{
    m_Shown = count;
    if (m_Shown >= m_Arrived)
        m_Speed = 0;
    const int most = GetLimit();
    const std::string limit = most == INT_MAX ? "" : "/" + FlyOverDamageFormatter::Format(most);
    // The second number is an allowance above the limit: with 100 and 20, a count of 120 keeps the
    // default colour and 121 changes it.
    const bool isOver
        = most != INT_MAX && count > most + Service<IInventoryController>().GetMaxLimit(m_Id).second;
    m_Count->SetText(FlyOverDamageFormatter::Format(static_cast<int64_t>(count)) + limit,
        isOver ? m_OverflowColor : m_DefaultColor);
}

} // namespace Corvane
