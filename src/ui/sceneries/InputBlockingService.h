#pragma once

#include "ui/sceneries/IInputBlockingService.h"

namespace Corvane {

class InputBlockingService final : public IInputBlockingService {
public:
    eng::Subscription Block(Blocks what = Blocks::Input) override;
    bool IsInputBlocked() const override { return m_State->Blocking[0] > 0; }
    bool IsBackBlocked() const override { return IsInputBlocked() || m_State->Blocking[1] > 0; }
    eng::Subscription Listen(const eng::Callback<bool>& listener) override;

private:
    struct State {
        int Blocking[2] = {}; // by Blocks
        eng::Notice<bool> Changed;
    };
    std::shared_ptr<State> m_State = std::make_shared<State>(); // blocks may outlive the service
};

} // namespace Corvane
