#include "ui/sceneries/InputBlockingService.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<InputBlockingService> Registered;

} // namespace

eng::Subscription InputBlockingService::Block(Blocks what)
{
    const auto kind = static_cast<size_t>(what);
    if (++m_State->Blocking[kind] == 1 && what == Blocks::Input)
        m_State->Changed.tell(true);
    return eng::Subscription([state = m_State, kind] {
        if (--state->Blocking[kind] == 0 && kind == static_cast<size_t>(Blocks::Input))
            state->Changed.tell(false);
    });
}

eng::Subscription InputBlockingService::Listen(const eng::Callback<bool>& listener)
{
    listener(IsInputBlocked());
    return m_State->Changed.subscribe(listener);
}

} // namespace Corvane
