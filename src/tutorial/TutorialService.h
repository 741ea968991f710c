#pragma once

#include "core/Messages.h"
#include "engine/assets/Asset.h"
#include "framework/IActivate.h"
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
class TutorialService final : public IActivate, public IServiceProvider, public UsesContext {
public:
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery) override;
    void Activate() override { }
    void DeActivate() override;
    void CreateServices(eng::Object& sceneRoot, ServiceFactory& services) override;

    // Both hold too once there is nothing left to teach.
    bool IsTutorialFinished(const TutorialSettingId& tutorial) const;
    bool IsStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step) const;
    // Saved at once, but for those in a battle: they wait for its end.
    void SetTutorialFinished(const TutorialSettingId& tutorial);
    void SetStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step);

    eng::Subscription Pause; // what the tutorial that runs holds of the game

private:
    bool HasNothingToTeach() const { return m_IsReady && !m_HasAnyTutorials; }
    void RegisterAllCommands();

    eng::Asset<TutorialOverlayManager> m_ManagerTemplate; // none without tutorials
    std::vector<eng::Asset<BaseTutorialOverlay>> m_FirstOverlays;
    bool m_HasAnyTutorials = false;
    bool m_IsReady = false;
};

} // namespace Corvane
