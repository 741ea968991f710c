#pragma once

#include "events/IEventeryService.h"
#include "events/eventery/EventData.h"
#include "minigames/core/BaseMiniGameBehaviour.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// A page that a minigame's own one leads to. It closes when the game ends: nobody shall pay for that any
/// more.
class MiniGamePageScreen : public SimpleScreen {
    DESCRIBED(MiniGamePageScreen, SimpleScreen)
protected:
    virtual eng::Task<> SetUp(const MiniGameBaseSettings& game) = 0;

    BaseMiniGameBehaviour* Game() const // none: it's over
    {
        return Service<IEventeryService>().GetBehaviour<BaseMiniGameBehaviour>(m_Event);
    }

private:
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) final
    {
        m_Event = dataDelivery.Require<EventData>()->Event;
        return SetUp(dynamic_cast<const MiniGameBaseSettings&>(*m_Event));
    }
    void OnUpdate(float, bool isTopScreen) final
    {
        if (!isTopScreen || m_Event.IsEmpty() || Game())
            return;
        m_Event = {}; // it closes once
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }

    EventeryEventSettingId m_Event;
};

} // namespace Corvane
