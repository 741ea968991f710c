/*
 * Drives the headless game by what a player could see. A tap by name goes from Find through
 * FindOne to one object, is scrolled into view if need be, and ends as pointer events at the
 * middle of that object; Feed hands over each event and advances the game. What is missing,
 * ambiguous or covered throws by GiveUp, with the paths that explain it. TakePicture also runs the
 * label checks, in several window shapes.
 */
#include "play/Player.h"

#include "Pictures.h"
#include "castle/campaign/CastleService.h"
#include "designer/AllRoots.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/render/Camera.h"
#include "engine/text/Texts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "play/ShownLabels.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHolder.h"
#include "ui/screens/ScreenView.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <ranges>

namespace Corvane {

namespace {

// Half the sum of two opposite corners is the middle: (100, 200) and (300, 260) give (200, 230). A
// canvas without a camera has its corners in pixels already. The object must have a rectangle on a
// canvas, which FreeButtons checks before it calls this.
eng::Vec2 CentreOf(const eng::Object& object)
{
    const eng::Rectangle& rectangle = eng::Rectangle::require(object);
    const auto corners = rectangle.corners();
    const eng::Vec3 centre = (corners[0] + corners[2]) / 2.f;
    const eng::Camera* camera = rectangle.canvas()->camera();
    return eng::Vec2(camera ? camera->worldToScreen(centre) : centre);
}

// Begins at the parent, so an object doesn't count as being below itself. The name may stand at
// any height above.
bool IsBelow(const eng::Object& object, std::string_view name)
{
    for (const eng::Object* above = object.parent(); above; above = above->parent())
        if (above->name() == name)
            return true;
    return false;
}

/// The same for all entries of a list, also for "star1" and "star2".
std::string ListOf(const eng::Object& entry)
{
    std::string path = eng::path(&entry);
    std::erase_if(path, [](char c) { return c >= '0' && c <= '9'; });
    return path;
}

/// What an English text reads in the language of the game. Some English texts have several translations.
std::vector<std::string> Translations(std::string_view english)
{
    // Read once, at the first call, and kept for the whole process. The path is relative, so the
    // tests must run from the folder that holds data.
    static std::multimap<std::string, std::string, std::less<>> s_Terms; // by their English texts
    if (s_Terms.empty())
        for (const auto& file : std::filesystem::directory_iterator("data/texts/en")) {
            std::ifstream text(file.path());
            const eng::Json terms = eng::Json::parse(std::string(std::istreambuf_iterator(text), {}));
            for (const auto& [id, words] : terms.members())
                s_Terms.emplace(words.asText(), id);
        }
    // The text itself stays in the list, so that labels without a term, such as a typed name or 0
    // / 75, are found too.
    std::vector<std::string> found{std::string(english)};
    const auto [first, end] = s_Terms.equal_range(english);
    for (const auto& [words, id] : std::ranges::subrange(first, end))
        found.push_back(eng::translate(id));
    return found;
}

// A language set by the test wins; only an empty one is filled from the wish for pictures.
HeadlessGame::Phone InWishedLanguage(HeadlessGame::Phone phone)
{
    if (phone.Language.empty())
        phone.Language = pictures::wish().language;
    return phone;
}

/// Without what only moves: numbers that pop up, entries on their way.
std::vector<std::string> LastingLabelFaults(Player& player)
{
    // Looks twice, 0.7 seconds apart, and keeps only what is reported in the same words both
    // times. If the first look finds nothing, no time passes.
    std::vector<std::string> faults = FindLabelFaults();
    if (faults.empty())
        return faults;
    player.Wait(0.7);
    const std::vector<std::string> later = FindLabelFaults();
    std::erase_if(faults, [&](const std::string& fault) { return std::ranges::count(later, fault) == 0; });
    return faults;
}

const eng::Graphic* TopmostAt(const eng::Object& object)
{
    return eng::Canvases::current().topmost(CentreOf(object)).element;
}

bool IsTappable(const eng::Object& object)
{
    const eng::Graphic* hit = TopmostAt(object);
    // Both directions count. Asked for a button, the pointer may hit the label inside it; asked
    // for that label, it may hit the picture of the button around it.
    return hit && (hit->object().isBelow(object) || object.isBelow(hit->object()));
}

/// In the list that it is in, if any.
void ScrollTo(const eng::Object& object)
{
    // Moves only the nearest scroll view above the object. Without one nothing happens, and the
    // caller finds the object still covered.
    for (const eng::Object* above = object.parent(); above; above = above->parent())
        if (auto* scroll = above->get<eng::ScrollView>())
            return scroll->setNormalisedPosition(scroll->positionCentredOn(eng::Rectangle::require(object)));
}

[[noreturn]] void GiveUp(const std::string& why)
{
    throw eng::Error(eng::ErrorKind::InvalidState, why);
}

} // namespace

Player::Player()
    : Player(Phone())
{
    WaitForFirstScenery();
}

// Doesn't wait for a scenery, so a test can watch the start itself; the constructor without a
// phone adds that wait.
Player::Player(const Phone& phone)
    : HeadlessGame(InWishedLanguage(phone))
{
}

void Player::TakePicture(const std::filesystem::path& file)
{
    struct Shape {
        eng::Int2 Size, PlaceOnSheet;
    };
    // Each shape has its size and its upper left corner on the sheet. The last one begins at 1100,
    // 1200 and measures 1280 x 720, so it ends at 2380, 1920, which is just the size of the sheet.
    // A new shape needs a free place or a larger sheet.
    constexpr Shape Shapes[] = {{{1080, 1920}, {0, 0}}, {{400, 900}, {1100, 0}}, {{600, 800}, {1520, 0}},
        {{1280, 720}, {1100, 1200}}};
    const eng::Int2 sizeBefore = eng::Camera::windowSize();
    eng::Picture sheet{{2380, 1920}, std::vector<uint8_t>(2380 * 1920 * 4, 255)};
    for (const Shape& shape : Shapes) {
        eng::Camera::setWindowSize(shape.Size);
        Wait(0.2);
        // Runs in each shape even if nothing is drawn, so labels are checked without the cost of
        // rendering.
        for (const std::string& fault : LastingLabelFaults(*this))
            pictures::complain(Scenery() + " at " + std::to_string(shape.Size.x) + " x "
                + std::to_string(shape.Size.y) + ", " + pictures::wish().language + ": " + fault);
        if (!pictures::wish().isDrawn)
            continue;
        const eng::Window window(*Engine, {"", shape.Size}); // only now: each frame takes long
        Wait(0.04);
        const eng::Picture one = eng::Device::current().picture();
        // Copies row by row, as the sheet is wider than the picture. With four bytes a pixel, the
        // first row of the shape at 1100, 0 begins at byte 4400.
        for (int y = 0; y < one.size.y; ++y)
            std::copy_n(one.pixels.begin() + y * one.size.x * 4, one.size.x * 4,
                sheet.pixels.begin()
                    + ((shape.PlaceOnSheet.y + y) * sheet.size.x + shape.PlaceOnSheet.x) * 4);
    }
    // Comes before the early return, so the test goes on in its old window size whether or not a
    // picture was drawn.
    eng::Camera::setWindowSize(sizeBefore);
    if (!pictures::wish().isDrawn)
        return;
    eng::savePng(sheet, file);
}

void Player::ComeTo(const std::string& scenery)
{
    // The name alone isn't enough: a scenery can be on top before it is ready. The name is also
    // handed to WaitUntil to say what was waited for.
    WaitUntil(
        [&] { return Scenery() == scenery && Service<ISceneryService>().IsTopSceneryReady(); }, scenery);
    Wait(0.5); // buttons ignore faster taps
}

/// Each once: a button's picture and its text are both parts of the button.
std::vector<const eng::Object*> Player::Find(std::string_view nameOrText) const
{
    // Splits at the first arrow: in Tabs > Cards it stands at 4, so the place is Tabs and the
    // wanted part begins at 7. The place is compared with object names only, never with texts.
    const size_t arrow = nameOrText.find(" > ");
    const std::string_view place = arrow == std::string_view::npos ? "" : nameOrText.substr(0, arrow);
    const std::string_view wanted = place.empty() ? nameOrText : nameOrText.substr(arrow + 3);
    const std::vector<std::string> texts = Translations(wanted);
    std::vector<const eng::Object*> found;
    const auto add = [&](const eng::Object& object) {
        if (!place.empty() && !IsBelow(object, place))
            return;
        // Keeps the outer of two nested objects. If a button is found and then its label, the
        // label is dropped; if the label came first, the button takes its entry.
        for (const eng::Object*& known : found) {
            if (object.isBelow(*known))
                return;
            if (known->isBelow(object)) {
                known = &object;
                return;
            }
        }
        found.push_back(&object);
    };
    // Names go before texts: labels are compared only if no object has the wanted name. The search
    // climbs from each graphic towards its root without testing the root, so an object with no
    // graphic at or below it isn't found.
    const auto look = [&](const std::vector<const eng::Object*>& roots) {
        std::vector<eng::Graphic*> elements;
        for (const eng::Object* root : roots)
            root->below(elements);
        for (const eng::Graphic* element : elements)
            for (const eng::Object* object = &element->object();
                object && std::ranges::find(roots, object) == roots.end(); object = object->parent())
                if (object->name() == wanted)
                    add(*object);
        if (!found.empty())
            return true;
        for (const eng::Graphic* element : elements)
            if (const auto* label = dynamic_cast<const eng::Label*>(element);
                label && std::ranges::find(texts, label->text()) != texts.end())
                add(label->object());
        return !found.empty();
    };
    // Only the topmost screen of each holder, so a page underneath can't answer for a button of
    // the same name. All roots are searched only if these give nothing.
    std::vector<const eng::Object*> top;
    for (const eng::Object* root : eng::Scenes::current().active().roots())
        if (const auto* screens = root->below<ScreenHolder>(); screens && screens->GetTopOnStack())
            top.push_back(&screens->GetTopOnStack()->object());
    if (look(top))
        return found;
    look(AllRoots());
    return found;
}

void Player::PressBack()
{
    // The key is held while the game advances once, so that the press is noticed before the
    // release.
    eng::Input::current().feedKey(eng::Key::Escape, true);
    Advance();
    eng::Input::current().feedKey(eng::Key::Escape, false);
}

void Player::TakeRewards()
{
    ComeTo("Reward");
    // Ten taps at most, so a screen that doesn't close ends the loop instead of hanging the test.
    for (int taps = 0; Scenery() == "Reward" && taps < 10; ++taps) {
        Tap("Go on");
        Wait(1.5);
    }
}

void Player::HasWon(int stages, double secondsAtHome)
{
    auto& castle = Service<CastleService>();
    // Records results without any battle, always from the first stage on; more stages than the
    // castle has simply end with its last one.
    for (const StageSettingId& stage : castle.GetMainCastleId()->Stages | std::views::take(stages))
        castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
    // Leaving Home and coming back lets the hub take up the new results. It must therefore be open
    // when this is called.
    Tap("Tabs > Cards");
    Wait(1.5);
    Tap("Tabs > Home");
    Wait(secondsAtHome);
}

std::vector<std::pair<const eng::Button*, eng::Vec2>> Player::FreeButtons() const
{
    std::vector<std::pair<const eng::Button*, eng::Vec2>> free;
    for (const eng::Button* button : AllOf<eng::Button>()) {
        const auto* rectangle = button->object().get<eng::Rectangle>();
        if (!rectangle || !button->isRunning() || !button->isInteractable() || !rectangle->canvas())
            continue;
        const eng::Vec2 pixel = CentreOf(button->object());
        const eng::Graphic* hit = eng::Canvases::current().topmost(pixel).element;
        // Stricter than IsTappable: the hit must be at or below the button. A button whose middle
        // is covered, even by something it belongs to, is left out, and nothing is scrolled.
        if (hit && hit->object().isBelow(button->object()))
            free.emplace_back(button, pixel);
    }
    return free;
}

const eng::Object& Player::FindOne(std::string_view nameOrText) const
{
    const std::vector<const eng::Object*> found = Find(nameOrText);
    if (found.empty())
        GiveUp("there is no " + std::string(nameOrText) + " on " + Scenery());
    // Several finds are fine if their paths differ only in digits, as with the entries of one
    // list; the first is taken. Anything else is ambiguous and throws, so a test can't tap the
    // wrong one unnoticed.
    for (const eng::Object* other : found)
        if (ListOf(*other) != ListOf(*found.front()))
            GiveUp("which " + std::string(nameOrText) + "? " + eng::path(found.front()) + " or "
                + eng::path(other));
    return *found.front();
}

eng::Vec2 Player::PixelOf(std::string_view nameOrText) const
{
    return CentreOf(FindOne(nameOrText));
}

void Player::Tap(std::string_view nameOrText)
{
    if (const eng::Object& hidden = FindOne(nameOrText); !IsTappable(hidden)) {
        ScrollTo(hidden);
        Wait(0.1);
    }
    // Looked up again, because the list may have rebuilt its entries during the wait, and a
    // reference from before would then be stale.
    const eng::Object& object = FindOne(nameOrText);
    if (!IsTappable(object)) {
        const eng::Graphic* hit = TopmostAt(object);
        GiveUp(std::string(nameOrText)
            + " can't be tapped: " + (hit ? eng::path(hit) + " covers it" : "it takes no pointers"));
    }
    Tap(CentreOf(object));
}

void Player::Feed(eng::PointerEvent::Phase phase, eng::Vec2 pixel)
{
    eng::Input::current().feed({phase, 1, pixel, {}, 0});
    // Advances after each event, so that down, move and up reach the game one after the other.
    Advance();
}

void Player::Tap(eng::Vec2 pixel)
{
    // A drag that stays in place: 0.06 seconds make three moves, so with down and up the game
    // advances five times.
    Drag(pixel, pixel, 0.06);
}

void Player::Drag(eng::Vec2 from, eng::Vec2 to, double seconds)
{
    using Phase = eng::PointerEvent::Phase;
    Feed(Phase::Down, from);
    // Rounded, as 0.06 / 0.02 may come out just below 3 and would be cut to 2. The default of 0.3
    // seconds gives 15 moves. Under 0.01 seconds there are none, and the division below isn't
    // reached.
    const auto frames = static_cast<int>(std::lround(seconds / 0.02));
    for (int i = 1; i <= frames; ++i)
        Feed(Phase::Move, eng::mix(from, to, static_cast<float>(i) / static_cast<float>(frames)));
    Feed(Phase::Up, to);
}

void Player::Hold(eng::Vec2 pixel)
{
    // The first call puts the finger down and later ones move it. The place is kept because LetGo
    // has to lift the finger where it last was.
    Feed(m_Held ? eng::PointerEvent::Phase::Move : eng::PointerEvent::Phase::Down, pixel);
    m_Held = pixel;
}

void Player::LetGo()
{
    if (m_Held)
        Feed(eng::PointerEvent::Phase::Up, *m_Held);
    // Without this the next Hold would send a move for a finger that is no longer down. Letting go
    // twice does nothing more.
    m_Held.reset();
}

} // namespace Corvane
