#pragma once

#include "core/Lifecycle.h"
#include "device/IFeelAction.h"
#include "device/feel/FeelModule.h"

#include <memory>

namespace Corvane {

class CommonData;
class FeelActionSetting;
class IHapticProvider;

/// Shakes the camera and lets the device tremble, as strongly as the player likes each.
class FeelService final : public IFeelAction, public IStarteableWithContext, public ILateUpdateable {
public:
    FeelService();
    ~FeelService() override;
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;
    void OnLateUpdate(float time) override; // what strikes in a frame shakes in the same one

    using IFeelAction::Start;
    bool Start(const FeelActionSettingsId& action, const Source& source) override;
    void SetHaptics(std::unique_ptr<IHapticProvider> device); // instead of the gamepad

private:
    struct Running {
        const FeelActionSetting* Setting = nullptr;
        float Time = 0; // seconds since it began; below 0 it waits
        FeelRun Run; // what its modules share
        uint32_t Waiting = 0, Active = 0; // bits of its modules
    };
    static constexpr size_t MaxConcurrentActions = 8;

    bool MakeRoomFor(const FeelActionSetting& setting);
    static void BeginModules(Running& action);
    static CameraShake Advance(Running& action);
    static void End(Running& action);

    const CommonData* m_User = nullptr;
    std::unique_ptr<IHapticProvider> m_Haptics;
    eng::Handle<CameraShakeReceiver> m_Receiver;
    std::vector<Running> m_Running; // the oldest first
};

} // namespace Corvane
