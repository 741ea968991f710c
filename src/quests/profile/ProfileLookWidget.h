#pragma once

#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "quests/profile/IUserProfileService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// How somebody looks to others. Each of its parts may be missing.
class ProfileLookWidget final : public ScreenWidget {
    DESCRIBED(ProfileLookWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<eng::Image>, m_Frame);
    FIELD(eng::Handle<eng::Label>, m_Name);
    FIELD(std::vector<eng::Handle<eng::Block>>, m_Ribbon); // behind the name

public:
    void Show(const ProfileLook& look);
    void ShowName(const std::string& name); // as players type it
};

} // namespace Corvane
