#pragma once

#include "castle/hub/CastleShowcase.h"
#include "castle/wall/WallSkinSetting.h"
#include "engine/tasks/Join.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// A page with a wall as it stands in the field, manned with the player's weapon and commander.
class WallPageScreen : public SimpleScreen {
    DESCRIBED(WallPageScreen, SimpleScreen)
    FIELD(eng::AssetRef<CastleShowcase>, m_Stage);

protected:
    eng::Task<> ShowWall(const WallSkinSetting& wall)
    {
        if (!m_OpenStage)
            m_OpenStage = &AddToWorld(*m_Stage);
        return eng::all({m_OpenStage->ShowWall(wall.m_Template), m_OpenStage->ShowWeapon(Context())});
    }

private:
    eng::Handle<CastleShowcase> m_OpenStage;
};

} // namespace Corvane
