/*
 * Turns a loose name into an asset address, loads what stands there onto an emptied stage and
 * frames it. The address's first folder chooses between a scene, a model and a template, and a
 * template is told apart further by whether its root has a canvas, a rectangle or neither.
 * Elements stay in the canvas scene that is set first, while solid things go to the field scene,
 * where the camera is fitted to them. An error on the way ends that attempt, and its text is put
 * on a fresh canvas.
 */
#include "designer/Viewer.h"

#include "core/effects/AnimatorDebugInfo.h"
#include "core/effects/DissolveTest.h"
#include "device/debug/DebugLine.h"
#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"
#include "engine/render/Camera.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/PaletteReload.h"
#include "engine/tasks/Wait.h"
#include "engine/templates/SceneFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

#include <limits>

namespace Corvane {

namespace {

using namespace eng;

constexpr float Margin = 1.2f; // room around what is shown
constexpr float CameraDistance = 100, EmptySize = 3; // world units
constexpr float Turn = 150; // models face the camera, a little from the side

// "data/models/wolf.json" loses its folder and ending and becomes "models/wolf". If that isn't
// known, the folders are searched in the order below and the first file found wins, so a template
// hides a model of the same name.
std::string AddressOf(std::string name)
{
    if (name.starts_with("data/"))
        name.erase(0, 5);
    // Without a slash rfind gives npos, and npos + 1 wraps to 0: "Button.xml" is cut at 6, while a
    // dot that begins a name stays.
    if (const size_t ending = name.rfind('.'); ending != std::string::npos && ending > name.rfind('/') + 1)
        name.erase(ending);
    if (known(name))
        return name;
    for (const char* folder : {"templates/**/", "models/**/", "scenes/**/"})
        for (const std::string& file : assetFiles().list(folder + name + ".*"))
            return file.substr(0, file.rfind('.'));
    return name;
}

/// What was shown before leaves with its assets, so that all files are read anew.
Task<> SetStage(const char* scene)
{
    co_await loadScene(scene);
    forgetPalette();
    co_await nextFrame();
}

// Holds only while the canvas scene is active, since it takes the first root for the canvas.
Object& Canvas()
{
    return *Scenes::current().active().roots().front();
}

Object& ShowInCanvas(const Object& element)
{
    Object& shown = copy(element, &Canvas());
    // Equal anchors mean a fixed size: an element of 200 x 100 gets a canvas of 240 x 120.
    const Rectangle& place = *Rectangle::of(shown);
    if (place.anchorMin() == place.anchorMax()) // else it's made for the whole screen
        Canvas().get<eng::Canvas>()->setScale(CanvasScale::Expand, place.size() * Margin);
    return shown;
}

// Measures in the camera's own axes, so that the tilt of the camera and the turn of the model are
// both allowed for. Belongs after setAngles.
void FitCamera(const Object& shown)
{
    Camera& camera = *Camera::running().front();
    const Quat toCamera = glm::conjugate(camera.object().rotation());
    Vec3 low(std::numeric_limits<float>::max()), high = -low;
    std::vector<SolidVisual*> visuals;
    shown.below(visuals);
    for (const SolidVisual* visual : visuals)
        for (int corner = 0; corner < 8; ++corner) {
            // The three bits of the number choose the sides: corner 5 is right in x, low in y and
            // far in z.
            const Vec3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
            const Box box = visual->bounds();
            const Vec3 point = toCamera * visual->object().toWorld(box.centre + box.extents * side);
            low = glm::min(low, point);
            high = glm::max(high, point);
        }
    if (visuals.empty()) { // effects have no size of their own
        low = Vec3(-EmptySize);
        high = Vec3(EmptySize);
    }
    const Vec3 size = high - low;
    // The size is half the visible height, so a width counts by the height it asks for. 2 wide and
    // 3 high at an aspect of 0.5 needs 4, which gives 2.4.
    camera.setSize(std::max(size.y, size.x / camera.aspect()) / 2 * Margin);
    const Vec3 centre = camera.object().rotation() * ((low + high) / 2.f);
    camera.object().setPosition(centre - camera.object().forward() * CameraDistance);
}

Object& ShowOnField(Object& shown)
{
    shown.setAngles({0, Turn, 0});
    FitCamera(shown);
    return shown;
}

/// Plays one state of an animator for ever, so that its blow can be timed.
class RepeatedState final : public Component {
    DESCRIBED(RepeatedState, Component)
public:
    // Must be called before the first update, which writes through both handles.
    void Repeat(const std::string& state, Label& told)
    {
        m_State = state;
        m_Told = &told;
        m_Info = &object().getOrAdd<AnimatorDebugInfo>();
    }

private:
    void update() override
    {
        Animator& animator = *get<Animator>();
        // Starts the state again when it has run through, and also when the animator has moved on
        // to another.
        if (animator.stateName() != m_State || animator.stateTime() >= 1)
            animator.play(m_State);
        m_Told->setText(format("{0}: {1:0.00} s", m_State, m_Info->Seconds()));
    }
    std::string m_State;
    Handle<Label> m_Told;
    Handle<AnimatorDebugInfo> m_Info;
};

/// A state of its animator, or how it bursts when it has died.
void RepeatState(Object& shown, const std::string& state)
{
    // This is no state of an animator, so it's handled before one is looked for and works on
    // models without any.
    if (state == "Dissolve") {
        std::vector<SolidVisual*> parts;
        shown.below(parts);
        for (const SolidVisual* part : parts)
            part->object().add<DissolveTest>();
        return;
    }
    std::vector<Animator*> animators;
    shown.below(animators);
    if (animators.empty())
        throw Error(ErrorKind::Argument, "it has no animator, and so no state " + state);
    animators.front()->play(state); // throws for one that it doesn't have
    animators.front()->object().add<RepeatedState>().Repeat(state, CreateDebugLine("State", 0));
}

} // namespace

Viewer::Viewer(std::string name, std::string state)
    : m_Address(AddressOf(std::move(name)))
    , m_State(std::move(state))
{
}

Task<> Viewer::Show()
{
    std::string mistakes;
    try {
        co_await SetStage("viewer/Canvas");
        co_await Load();
    } catch (const Error&) {
        // A handler can't co_await, so only the text is kept here and the stage for it is built
        // below.
        mistakes = describe(std::current_exception());
    }
    m_HasFailed = !mistakes.empty();
    if (!m_HasFailed)
        co_return;
    // Loading may have failed after the field scene had replaced the canvas, so the canvas is set
    // once more.
    co_await SetStage("viewer/Canvas");
    const Asset<Font> font = co_await load<Font>("fonts/Text");
    Rectangle& place = createElement("Mistakes", Canvas());
    place.stretch();
    auto& label = place.object().add<Label>();
    label.setFont(font.reference());
    label.setRawText(mistakes);
}

// A scene is shown as it is: no camera is fitted and the wanted state isn't played.
Task<> Viewer::Load()
{
    if (m_Address.starts_with("scenes/"))
        co_await loadScene(m_Address);
    else if (m_Address.starts_with("models/"))
        co_await LoadModel();
    else
        co_await LoadTemplate();
}

Task<> Viewer::LoadTemplate()
{
    const Asset<Object> shown = co_await load<Object>(m_Address);
    if (shown->get<eng::Canvas>()) {
        PlayState(copy(*shown));
    } else if (Rectangle::of(*shown)) {
        PlayState(ShowInCanvas(*shown));
    } else {
        co_await loadScene("viewer/Field");
        PlayState(ShowOnField(copy(*shown)));
    }
}

Task<> Viewer::LoadModel()
{
    const Asset<Model> model = co_await load<Model>(m_Address);
    co_await loadScene("viewer/Field");
    // A model is no object yet, so an empty one is made to carry its renderer.
    Object& object = create(m_Address);
    object.add<ModelRenderer>().setModel(model.reference());
    PlayState(ShowOnField(object));
}

void Viewer::PlayState(Object& shown) const
{
    if (!m_State.empty())
        RepeatState(shown, m_State);
}

} // namespace Corvane
