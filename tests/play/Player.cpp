#include "play/Player.h"

#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

constexpr double Frame = 0.02;

eng::Vec2 CentreOf(const eng::Object& object)
{
    const eng::Rectangle& rectangle = eng::Rectangle::require(object);
    const auto corners = rectangle.corners();
    const eng::Vec3 centre = (corners[0] + corners[2]) / 2.f;
    const eng::Camera* camera = rectangle.canvas()->camera();
    return eng::Vec2(camera ? camera->worldToScreen(centre) : centre);
}

[[noreturn]] void GiveUp(const std::string& why)
{
    throw eng::Error(eng::ErrorKind::InvalidState, why);
}

} // namespace

Player::Player()
    : Player(Phone())
{
    WaitUntil([this] { return Service<ISceneryService>().IsTopSceneryReady(); }, "the first scenery");
}

Player::Player(const Phone& phone)
    : m_Phone(phone)
{
    eng::setLogListener([this](eng::LogLevel level, const std::string& text) {
        if (level >= eng::LogLevel::Error)
            Errors += text + "\n";
    });
    if (!phone.NeedsTutorials)
        m_NoTutorials.emplace();
    OpenGame();
}

void Player::OpenGame()
{
    eng::Camera::setWindowSize(m_Phone.Size);
    Engine
        = std::make_unique<eng::Engine>(eng::EngineOptions{.utcTicks = eng::DateTime(2024, 5, 1, 12).ticks(),
            .files = {.assetFolder = m_Phone.Assets, .dataFolder = Folder.Path(), .exactWrites = true}});
    Root = &eng::create("Game").add<Game>();
}

Player::~Player()
{
    CloseGame();
    eng::setLogListener({});
}

void Player::CloseGame()
{
    if (!Engine)
        return;
    eng::App::current().quit();
    Engine->advance(Frame);
    Engine.reset();
}

void Player::Wait(double seconds)
{
    for (auto frames = static_cast<int>(std::lround(seconds / Frame)); frames > 0; --frames)
        Engine->advance(Frame);
}

void Player::TakePicture(const std::filesystem::path& file)
{
    const eng::Window window(*Engine, {"", m_Phone.Size}); // only now: to draw every frame takes minutes
    Wait(2 * Frame);
    eng::Device::current().savePicture(file);
}

void Player::WaitUntil(const std::function<bool()>& condition, const std::string& what, int atMost)
{
    for (int frame = 0; !condition(); ++frame) {
        if (frame * Frame >= atMost)
            GiveUp("waited too long for " + what + ", on " + Scenery() + "\n" + Errors);
        Engine->advance(Frame);
    }
}

void Player::ComeTo(const std::string& scenery)
{
    WaitUntil(
        [&] { return Scenery() == scenery && Service<ISceneryService>().IsTopSceneryReady(); }, scenery);
    Wait(0.5); // buttons ignore faster taps
}

std::string Player::Scenery() const
{
    const auto* sceneries = Root->GetContext().Services().Get<ISceneryService>();
    return sceneries ? sceneries->GetTopScenery().ToString() : "";
}

eng::Object* Player::Find(std::string_view nameOrText) const
{
    std::vector<eng::Graphic*> elements;
    const auto look = [&](const eng::Scene& scene) {
        for (const eng::Object* root : scene.roots())
            root->below(elements);
    };
    for (const auto& scene : eng::Scenes::current().all())
        look(*scene);
    look(eng::Scenes::current().kept());
    for (eng::Graphic* element : elements) {
        const auto* label = dynamic_cast<const eng::Label*>(element);
        for (eng::Object* object = &element->object(); object; object = object->parent())
            if (object->name() == nameOrText || (label && label->text() == nameOrText))
                return object;
    }
    return nullptr;
}

eng::Vec2 Player::PixelOf(std::string_view nameOrText) const
{
    const eng::Object* object = Find(nameOrText);
    if (!object)
        GiveUp("there is no " + std::string(nameOrText) + " on " + Scenery());
    return CentreOf(*object);
}

void Player::Tap(std::string_view nameOrText)
{
    const eng::Vec2 pixel = PixelOf(nameOrText);
    const eng::Object* object = Find(nameOrText);
    const eng::Graphic* hit = eng::Canvases::current().topmost(pixel).element;
    if (!hit || !(hit->object().isBelow(*object) || object->isBelow(hit->object())))
        GiveUp(std::string(nameOrText)
            + " can't be tapped: " + (hit ? eng::path(hit) + " covers it" : "it takes no pointers"));
    Tap(pixel);
}

void Player::Feed(eng::PointerEvent::Phase phase, eng::Vec2 pixel)
{
    eng::Input::current().feed({phase, 1, pixel, {}, 0});
    Engine->advance(Frame);
}

void Player::Tap(eng::Vec2 pixel)
{
    Drag(pixel, pixel, 0.06);
}

void Player::Drag(eng::Vec2 from, eng::Vec2 to, double seconds)
{
    using Phase = eng::PointerEvent::Phase;
    Feed(Phase::Down, from);
    const auto frames = static_cast<int>(std::lround(seconds / Frame));
    for (int i = 1; i <= frames; ++i)
        Feed(Phase::Move, eng::mix(from, to, static_cast<float>(i) / static_cast<float>(frames)));
    Feed(Phase::Up, to);
}

void Player::Hold(eng::Vec2 pixel)
{
    Feed(m_Held ? eng::PointerEvent::Phase::Move : eng::PointerEvent::Phase::Down, pixel);
    m_Held = pixel;
}

void Player::LetGo()
{
    if (m_Held)
        Feed(eng::PointerEvent::Phase::Up, *m_Held);
    m_Held.reset();
}

} // namespace Corvane
