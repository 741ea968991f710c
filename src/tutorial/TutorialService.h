#pragma once

#include "core/Lifecycle.h"
#include "core/Messages.h"
#include "engine/assets/Asset.h"
#include "framework/IGameState.h"
#include "framework/IServiceProvider.h"
#include "framework/UsesContext.h"
#include "tutorial/TutorialUserData.h"

namespace Corvane {

class BaseTutorialOverlay;
class TutorialOverlayManager;

namespace TutorialMessages {
inline const MessageChannel<const TutorialSettingId&> TutorialCompleted("TutorialCompleted", 9);
}

/// Lets each tutorial that the player still needs come in its time, and keeps what he has seen.
class TutorialService final : public IStarteableWithContextAsync,
                              public IServiceProvider,
                              public UsesContext {
public:
    eng::Task<> OnStartAsync(IContext& context) override;
    void OnFinishAsync(IContext& context) override;
    void CreateServices(eng::Object& sceneRoot, ServiceFactory& services) override;

    // Both hold too once there is nothing left to teach.
    bool IsTutorialFinished(const TutorialSettingId& tutorial) const;
    bool IsStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step) const;
    // Saved at once, but for those in a battle: they wait for its end.
    void SetTutorialFinished(const TutorialSettingId& tutorial);
    void SetStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step);

    eng::Subscription Pause; // what the tutorial that runs holds of the game

private:
    bool HasNothingToTeach() const { return m_Started && !m_HasAnyTutorials; }
    void RegisterAllCommands(IContext& context);

    eng::Asset<TutorialOverlayManager> m_ManagerTemplate; // none without tutorials
    std::vector<eng::Asset<BaseTutorialOverlay>> m_FirstOverlays;
    bool m_HasAnyTutorials = false;
    bool m_Started = false;
};

} // namespace Corvane
