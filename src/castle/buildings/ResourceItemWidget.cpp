#include "castle/buildings/ResourceItemWidget.h"

#include "core/ui/ImageExtensions.h"

namespace Corvane {

void ResourceItemWidget::Show(const eng::Handle<eng::Object>& group)
{
    for (const eng::Handle<eng::Object>& each :
        {m_ActiveGroup, m_InProgressGroup, m_EmptyGroup, m_LockedGroup})
        if (each)
            each->setActive(each == group);
}

void ResourceItemWidget::SetLocked()
{
    Show(m_LockedGroup);
}

void ResourceItemWidget::SetResource(const ResourceData* piece, const InventoryItemCreateData& holds)
{
    Show(!piece ? m_EmptyGroup : piece->IsFinished() ? m_ActiveGroup : m_InProgressGroup);
    if (!piece)
        return;
    if (m_Icon)
        eng::detach(LoadSprite(m_Icon, m_Kind->m_Icon));
    m_CountText->SetText(std::to_string(holds.Count));
    m_ProgressTimerWidget->SetEndTime(piece->IsFinished() ? Deadline() : piece->m_TimeLeft);
}

void ResourceItemWidget::SetProgress(float share)
{
    if (m_ProgressRing)
        m_ProgressRing->setFillAmount(share);
}

TooltipScreenSceneryData ResourceItemWidget::Explain() const
{
    TooltipScreenSceneryData told;
    told.Text = m_Kind->m_Description.GetTranslation();
    return told;
}

} // namespace Corvane
