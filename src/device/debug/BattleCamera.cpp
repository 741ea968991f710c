/*
 * Adds a debug command that lets the first running camera look at the battle in other ways. The
 * word after the command goes to Direct, which has Make choose a CameraState and FindTarget a
 * function that says where to look. Both go to a CameraDirector, added to the camera's object at
 * first use and kept there for later commands. On each lateUpdate it reads the input, asks for the
 * target and lets the state place the camera. The command without a word puts the camera back
 * where it was before.
 */
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "core/Lifecycle.h"
#include "device/IDebugService.h"
#include "device/debug/CameraStates.h"
#include "engine/input/Input.h"
#include "engine/tasks/Time.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

using eng::Vec3;

// Where the camera looks when a way follows nothing, or when there is no enemy or shot yet.
constexpr Vec3 FieldCentre(0, 0, 18);

/// Moves the camera that it stands beside, until it is destroyed: then that one is back in its place.
class CameraDirector final : public eng::Component {
    DESCRIBED(CameraDirector, eng::Component)
public:
    using Target = std::function<Vec3()>;
    void Begin(std::unique_ptr<CameraState> state, Target target)
    {
        eng::Camera& camera = *get<eng::Camera>();
        // A running state has moved the camera, so that is undone first; else its last view would
        // be saved as the place to return to.
        if (m_State)
            GoBack();
        m_Position = object().localPosition();
        m_Rotation = object().localRotation();
        m_Size = camera.size();
        m_State = std::move(state);
        m_Target = std::move(target);
    }
    void GoBack()
    {
        // These are local values, so if the parent has moved meanwhile, the camera returns to its
        // place relative to it.
        object().setLocalPosition(m_Position);
        object().setLocalRotation(m_Rotation);
        get<eng::Camera>()->setSize(m_Size);
        m_State.reset();
    }

private:
    void lateUpdate() override
    {
        eng::Camera& camera = *get<eng::Camera>();
        // m_Target is empty until Begin, and calling an empty std::function throws, so it is
        // called only while there is a state.
        if (m_State)
            m_State->Update(camera, ReadHands(camera.pixelRect()), m_Target(), eng::realFrameTime());
    }

    CameraHands ReadHands(const eng::Rect& surface)
    {
        const eng::Input& input = eng::Input::current();
        const std::span<const eng::Touch> touches = input.touches();
        // Only the frame of the press is tested. Sample then sees a press that isn't held and
        // refuses it, and the finger stays refused until the next press, even if it slides off the
        // control.
        const bool isOnControl = input.wasPressed() && input.isOverUI(input.pointer());
        CameraHands hands;
        // Two fingers give no Drag, so the states forget the last drag position and don't jump
        // when one finger is lifted.
        if (touches.size() == 2) {
            if (surface.contains(touches[0].position) && surface.contains(touches[1].position))
                hands.Pinch = glm::distance(touches[0].position, touches[1].position);
        } else if (m_Capture.Sample(
                       surface, input.position(), input.isPressed() && !isOnControl, input.wasPressed())) {
            hands.Drag = input.position();
        }
        if (surface.contains(input.position()))
            hands.Wheel = input.wheel();
        return hands;
    }

    std::unique_ptr<CameraState> m_State; // none: it rests
    Target m_Target;
    ViewportPointerCapture m_Capture;
    Vec3 m_Position{0}; // where the camera belongs, as the next two
    eng::Quat m_Rotation{1, 0, 0, 0};
    float m_Size = 0;
};

/// For pictures and films of a battle that goes on meanwhile.
class BattleCamera final : public IInitializeWithContext {
    void Initialize(IContext& context) override
    {
        // The handler keeps a reference to the context, which must therefore live as long as the
        // command can be called.
        context.Service<IDebugService>().AddCommand({"camera",
            "looks at the field from elsewhere: camera orbit, above, round, path, enemy or shot; alone it "
            "goes back",
            [&context](const std::string& way) { Direct(context, way); }});
    }

    static void Direct(const IContext& context, const std::string& way)
    {
        if (eng::Camera::running().empty())
            throw eng::Error(eng::ErrorKind::InvalidState, "there is no camera");
        eng::Object& camera = eng::Camera::running().front()->object();
        auto* director = camera.get<CameraDirector>();
        if (way.empty()) {
            if (director)
                director->GoBack();
            return;
        }
        // Made before the director is touched, so an unknown word leaves the present view as it
        // is.
        std::unique_ptr<CameraState> state = Make(way);
        if (!state)
            throw eng::Error(eng::ErrorKind::Argument, "there is no such camera: " + way);
        (director ? *director : camera.add<CameraDirector>())
            .Begin(std::move(state), FindTarget(context, way));
    }

    static std::unique_ptr<CameraState> Make(const std::string& way)
    {
        if (way == "orbit")
            return std::make_unique<OrbitCameraState>();
        if (way == "above" || way == "round")
            return std::make_unique<TopDownOrbitCameraState>(way == "round");
        if (way == "path") // from the wall to where the enemies come from
            return std::make_unique<TopDownMoveCameraState>(
                std::vector{Vec3(0, 0, 2), Vec3(-4, 0, 12), Vec3(4, 0, 22), Vec3(-3, 0, 32), Vec3(0, 0, 40)});
        if (way == "enemy")
            return std::make_unique<SideScrollCameraState>(SideScrollCameraState::Setup());
        // The same view as for an enemy, but 3 units to the side of the shot.
        if (way == "shot")
            return std::make_unique<SideScrollCameraState>(SideScrollCameraState::Setup{.SideXOffset = 3});
        return nullptr;
    }

    static CameraDirector::Target FindTarget(const IContext& context, const std::string& way)
    {
        // The functions for enemy and shot keep this pointer and follow it in every frame, so the
        // scene must outlive their use.
        const auto* scene = context.Service<IContextProvider>().GetCurrentSceneContext();
        if (way == "enemy")
            return [scene] { return FirstEnemy(*scene); };
        // `last` lives in the function between calls: when no shot is left, the camera stays at
        // the last place seen instead of jumping back to the centre.
        if (way == "shot")
            return [scene, last = FieldCentre]() mutable {
                const auto* shots = scene->Services().Get<ProjectileManager>();
                if (const ProjectileBase* shot = shots ? shots->GetNewest() : nullptr)
                    last = shot->object().position();
                return last;
            };
        return [] { return FieldCentre; };
    }

    /// The one who is nearest to the wall.
    static Vec3 FirstEnemy(const IContext& scene)
    {
        const auto* agents = scene.Services().Get<AgentService>();
        Vec3 first = FieldCentre;
        bool isFound = false;
        if (agents)
            for (const eng::Handle<EnemyBase>& enemy : agents->ActiveEnemies())
                if (enemy && !enemy->IsDeadOrInCache() && (!isFound || enemy->GetPosition().z < first.z)) {
                    first = enemy->GetPosition();
                    isFound = true;
                }
        return first;
    }
};

const RegisterService<BattleCamera> Registered;

} // namespace

} // namespace Corvane
