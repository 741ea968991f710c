#include "quests/profile/ProfileLookWidget.h"

#include "cards/AvatarItemSettings.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void ProfileLookWidget::Show(const ProfileLook& look)
{
    const auto showIcon = [&](const eng::Handle<eng::Image>& image, ProfilePart part) {
        if (image && look[part].IsValid(Report::Silent))
            eng::detach(LoadSprite(image, look[part]->ItemIcon()));
    };
    showIcon(m_Picture, ProfilePart::Icon);
    showIcon(m_Frame, ProfilePart::AvatarFrame);
    if (const auto* ribbon = eng::as<const NameFrameSetting>(look[ProfilePart::NameFrame].GetSettings()))
        for (const eng::Handle<eng::Block>& part : m_Ribbon)
            part->setHue(ribbon->m_Hue);
    const auto* colour = eng::as<const NameTextColorSetting>(look[ProfilePart::NameTextColor].GetSettings());
    if (m_Name && colour)
        m_Name->setColour(colour->m_Color);
}

void ProfileLookWidget::ShowName(const std::string& name)
{
    if (m_Name)
        m_Name->setRawText(name);
}

} // namespace Corvane
