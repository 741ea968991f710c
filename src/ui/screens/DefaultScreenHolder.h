#pragma once

#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "ui/screens/ScreenHolder.h"

namespace Corvane {

/// The screens of one of the game's scenes, as a service of that scene.
class DefaultScreenHolder final : public ScreenHolder, public IInitializeWithContext, public IGameMemory {
    DESCRIBED(DefaultScreenHolder, ScreenHolder)

    void Initialize(IContext& context) override;
    void DeInitialize() override;
    void OnMemoryUsageChanged(MemoryUsage usage) override;

    eng::Subscription m_InputBlocking;
};

} // namespace Corvane
