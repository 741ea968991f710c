#include "quests/screens/QuestTabWidget.h"

#include "framework/IContext.h"

namespace Corvane {

void QuestTabWidget::OnStart(IContext&)
{
    m_Button->SetListener({this, &QuestTabWidget::OnClicked});
}

void QuestTabWidget::Refresh()
{
    m_Vendor = nullptr;
    m_ClaimableCount = 0;
    for (size_t i = 0; i < m_Vendors.size(); ++i)
        if (QuestVendor& vendor = Service<QuestSystemService>().GetVendor(m_Vendors[i]); vendor.IsActive()) {
            m_Vendor = &vendor;
            m_Chapter = m_Vendors.size() > 1 ? static_cast<int>(i) + 1 : 0;
            m_ClaimableCount += vendor.GetClaimableCount();
        }
    object().setActive(m_Vendor);
    m_Notification->setActive(m_ClaimableCount > 0);
    m_NotificationCount->SetText(std::to_string(m_ClaimableCount));
}

} // namespace Corvane
