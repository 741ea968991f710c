#include "castle/hub/StoryActPanelWidget.h"

#include "castle/campaign/StoryActs.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"

namespace Corvane {

void StoryActPanelWidget::SetData(const StoryActSettingId& act, IContext& context)
{
    const auto& acts = context.Service<StoryActs>();
    const bool isUnlocked = acts.IsStoryActUnlocked(act);
    eng::detach(LoadSprite(m_ActImage, act->StoryImage));
    m_ActImage->setColour(eng::Colour().withAlpha(isUnlocked ? 1 : 0.4f));
    m_ActNumber->SetText(act->GetStoryActNumber());
    m_ActName->SetText(act->GetStoryActName());
    m_ActiveGroup->setActive(isUnlocked);
    m_LockedGroup->setActive(!isUnlocked);
    const int needed = act->StarsToUnlock;
    const eng::Int2 collected(
        std::min(acts.GetStarsFromAct(act->ConditionStoryActSettingId).x, needed), needed);
    m_Stars->SetText(isUnlocked      ? act->GetActStars(acts.GetStarsFromAct(act))
            : act->HasStarsCondition ? act->GetActStars(collected)
                                     : act->GetConditionText());
    for (const eng::Handle<ActChestWidget>& chest : m_Chests)
        chest->Show(context, act);
}

} // namespace Corvane
