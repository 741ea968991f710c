#pragma once

#include "engine/objects/Callback.h"
#include "framework/DependencyManager.h"
#include "framework/IGameState.h"

namespace Corvane {

/// Also tells its services what happens to the program: whether they are active or not, but quitting and
/// memory only once they have started. One that fails to listen doesn't keep the others from hearing.
class AppDependencyManager : public DependencyManager {
public:
    explicit AppDependencyManager(IContext& context);

protected:
    void OnDependencyInitialize(Locatable& dependency) override;
    void OnDeInitialize() override;

    template <class Listener>
    static void AddIfListening(std::vector<Listener*>& listeners, Locatable& dependency)
    {
        if (auto* listener = dynamic_cast<Listener*>(&dependency))
            listeners.push_back(listener);
    }
    template <class Listener, class Call>
    void Tell(std::string_view notice, const std::vector<Listener*>& listeners, Call&& call) const
    {
        for (size_t i = 0; i < listeners.size(); ++i)
            Guard(notice, *listeners[i], [&] { call(*listeners[i]); });
    }

    std::vector<IGameState*> m_GameState;

private:
    void OnAppGamePause(bool isPaused);
    void OnAppGameFocus(bool hasFocus);
    void OnAppWantsToQuit();
    void OnMemoryUsageChanged(int usage);

    std::vector<IGameMemory*> m_GameMemory;
    std::array<eng::Subscription, 4> m_Subscriptions;
};

} // namespace Corvane
