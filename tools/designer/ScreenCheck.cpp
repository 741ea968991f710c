#include "designer/ScreenCheck.h"

#include "engine/app/Engine.h"
#include "engine/assets/Asset.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/TweenPlayer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroups.h"
#include "engine/ui/ScrollView.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"

namespace Corvane {

namespace {

using namespace eng;

constexpr Vec2 Screen(1080, 1920); // canvas units of an upright phone

/// What moves, or is placed by others, may well begin elsewhere.
bool StandsStill(const Object& object)
{
    return !object.get<LayoutGroup>() && !object.get<ScrollView>() && !object.get<Animator>()
        && !object.get<ClipPlayer>() && !object.get<TweenPlayer>();
}

void AddOutside(
    const Object& object, Vec2 corner, Vec2 size, const std::string& file, std::vector<std::string>& lines)
{
    for (int i = 0; i < object.childCount(); ++i) {
        const Object& child = *object.child(i);
        const Rectangle* place = Rectangle::of(child);
        if (!place || !child.isOn())
            continue;
        const Vec2 low = corner + place->anchorMin() * size + place->offsetMin(),
                   high = corner + place->anchorMax() * size + place->offsetMax();
        const bool isOutside = high.x <= 0 || high.y <= 0 || low.x >= Screen.x || low.y >= Screen.y;
        if (isOutside && (child.get<Button>() || child.get<Image>()))
            lines.push_back(file + ": " + child.name() + " stands beside the screen: nobody sees it");
        else if (!isOutside && StandsStill(child))
            AddOutside(child, low, high - low, file, lines);
    }
}

} // namespace

std::vector<std::string> FindOutsideScreens(Engine& engine)
{
    std::vector<std::string> lines;
    for (const auto& scenery : SettingsManager::Get<GameScenerySettingCollection>()->GetAllSettingIds()) {
        if (scenery->ScreenTemplate.isEmpty())
            continue;
        const Asset<Object> screen = load<Object>(scenery->ScreenTemplate);
        while (screen.state() == AssetState::Running)
            engine.advance(0.02);
        if (screen.state() == AssetState::Loaded && StandsStill(*screen))
            AddOutside(*screen, Vec2(0), Screen, scenery->ScreenTemplate.text() + ".xml", lines);
    }
    return lines;
}

} // namespace Corvane
