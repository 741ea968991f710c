#pragma once

#include "core/Lifecycle.h"
#include "device/IFeelAction.h"
#include "device/feel/CameraShakeReceiver.h"

namespace Corvane {

class CommonData;
struct CameraShakeModule;

/// Shakes the camera, as strongly as the player likes it.
class FeelService final : public IFeelAction, public IStarteableWithContext, public IUpdateable {
public:
    void OnStart(IContext& context) override;
    void OnUpdate(float time) override;

    using IFeelAction::Start;
    bool Start(const FeelActionSettingsId& action, const Source& source) override;

private:
    struct Running {
        const FeelActionSetting* Setting = nullptr;
        float Time = 0; // seconds since it began; below 0 it waits
        float Strength = 0;
        float Seed = 0; // no two tremble alike
        eng::Vec3 Position{0};
    };
    static constexpr size_t MaxConcurrentActions = 8;

    bool MakeRoomFor(const FeelActionSetting& setting);
    CameraShake ShakeOf(const Running& action, const CameraShakeModule& module) const;

    const CommonData* m_User = nullptr;
    eng::Handle<CameraShakeReceiver> m_Receiver;
    std::vector<Running> m_Running; // the oldest first
};

} // namespace Corvane
