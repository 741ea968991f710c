/*
 * Reads an animator's XML into a plan of plain indexes: names in conditions and changes are looked
 * up once here, so that only numbers are compared while it plays. read takes parameters first,
 * then clips, then the root as layer 0 and further layers after it, since states refer to
 * parameters and changes to both. Mistakes end in fail on the element at hand, which throws, so a
 * half-read plan isn't returned.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/data/Xml.h"
#include "engine/motion/AnimatorPlan.h"

#include <algorithm>
#include <map>

namespace eng {

namespace {

using Test = AnimatorPlan::Condition::Test;

class AnimatorReader {
public:
    AnimatorReader(const std::string& text, const std::string& path)
        : m_xml(path, text)
    {
    }

    std::shared_ptr<AnimatorPlan> read()
    {
        const XmlPlace root = m_xml.root("Animator");
        root.allow({}, {"float", "int", "bool", "trigger", "clip", "state", "change", "layer"});
        for (const XmlPlace& place : root.children())
            readParameter(place);
        for (const XmlPlace& clip : root.children("clip"))
            m_plan->clips.emplace_back(clip.required("file"));
        readLayer(root);
        for (const XmlPlace& layer : root.children("layer")) {
            layer.allow({}, {"state", "change"});
            readLayer(layer);
        }
        return m_plan;
    }

private:
    void readParameter(const XmlPlace& place)
    {
        using Kind = AnimatorPlan::ParameterKind;
        static const std::map<std::string_view, Kind> kinds{
            {"float", Kind::Float}, {"int", Kind::Int}, {"bool", Kind::Bool}, {"trigger", Kind::Trigger}};
        const auto kind = kinds.find(place.name());
        if (kind == kinds.end())
            return;
        place.allow({"name", "value"}, {});
        const std::string name = place.required("name");
        if (m_plan->parameter(animatorId(name)) >= 0)
            place.fail("there are two parameters " + name + ", or two that their numbers can't tell apart");
        // The words true and false become 1 and 0, since a value is kept as a float whatever its
        // kind. An absent value is empty text and ends up as 0.
        const float value = place.text("value") == "true" ? 1
            : place.text("value") == "false"              ? 0
                                                          : place.number("value", 0);
        m_plan->parameters.push_back({name, animatorId(name), kind->second, value});
    }

    // States go first, wherever they stand in the element: a change stores a state's index, and
    // one without from is copied into the states known by then.
    void readLayer(const XmlPlace& place)
    {
        AnimatorPlan::Layer& layer = m_plan->layers.emplace_back();
        for (const XmlPlace& state : place.children("state"))
            readState(state, layer);
        if (layer.states.empty())
            place.fail("an animator needs a <state>");
        for (const XmlPlace& change : place.children("change"))
            readChange(change, layer);
    }

    void readState(const XmlPlace& place, AnimatorPlan::Layer& layer) const
    {
        place.allow({"name", "clip", "speed", "offset"}, {});
        AnimatorPlan::State state;
        state.name = place.required("name");
        state.clip = place.text("clip");
        const std::string speed = place.text("speed");
        // A first letter tells a parameter's name from a number: WalkSpeed sets speedParameter and
        // leaves speed at 1, while 1.5 sets speed.
        if (!speed.empty() && std::isalpha(static_cast<unsigned char>(speed[0])))
            state.speedParameter = floatParameter(place, speed);
        else
            state.speed = place.number("speed", 1);
        if (place.has("offset"))
            state.offsetParameter = floatParameter(place, place.text("offset"));
        layer.states.push_back(std::move(state));
    }

    void readChange(const XmlPlace& place, AnimatorPlan::Layer& layer) const
    {
        place.allow({"from", "to", "when", "after", "fade"}, {});
        AnimatorPlan::Change change;
        change.to = stateOf(place, layer, place.required("to"));
        change.after = place.number("after", 0);
        change.fade = place.number("fade", 0);
        readConditions(place, change);
        // A change with neither would be due at once, whatever the parameters are.
        if (change.conditions.empty() && change.after <= 0)
            place.fail("a change needs a condition (when) or a time (after)");
        if (place.has("from")) {
            layer.states[stateOf(place, layer, place.text("from"))].changes.push_back(change);
            return;
        }
        // Without a trigger it would lead from its own end back to its start in every frame.
        const bool isTriggered
            = std::any_of(change.conditions.begin(), change.conditions.end(), [this](const auto& condition) {
                  return kindOf(condition) == AnimatorPlan::ParameterKind::Trigger;
              });
        // With Idle, Walk and Attack, a change to Attack goes into Idle and Walk, and into Attack
        // too if it has a trigger. Copies are appended as the file is read, so they keep their
        // rank among the changes with from.
        for (size_t i = 0; i < layer.states.size(); ++i)
            if (i != change.to || isTriggered)
                layer.states[i].changes.push_back(change);
    }

    /// "Attack and Variant = 2 and not Frozen"
    void readConditions(const XmlPlace& place, AnimatorPlan::Change& change) const
    {
        std::string text = place.text("when");
        // "Attack and Variant = 0" is cut at 6: Attack is read, and the rest starts at 11, past
        // the five characters of the separator. Without a separator substr takes it all and text
        // becomes empty, which ends the loop.
        while (!text.empty()) {
            const size_t end = text.find(" and ");
            change.conditions.push_back(readCondition(place, text.substr(0, end)));
            text = end == std::string::npos ? "" : text.substr(end + 5);
        }
    }

    AnimatorPlan::Condition readCondition(const XmlPlace& place, const std::string& text) const
    {
        AnimatorPlan::Condition condition;
        const size_t sign = text.find_first_of("=!<>");
        if (sign == std::string::npos) {
            const bool isNot = text.starts_with("not ");
            condition.test = isNot ? Test::IsNotSet : Test::IsSet;
            condition.parameter = parameterOf(place, text.substr(isNot ? 4 : 0));
            return condition;
        }
        static const std::map<std::string_view, Test> tests{
            {"=", Test::Equal}, {"!=", Test::NotEqual}, {">", Test::Greater}, {"<", Test::Less}};
        // In "Variant != 2" sign is 8 and number 10, so the test is != and strtof skips the blank
        // before the 2. With nothing after the sign, number is npos and end stays null.
        const size_t number = text.find_first_not_of("=!<>", sign);
        const auto test = tests.find(std::string_view(text).substr(sign, number - sign));
        char* end = nullptr;
        if (number != std::string::npos)
            condition.value = std::strtof(text.c_str() + number, &end);
        // end is null if no value follows, and points at a leftover if the value isn't read to its
        // last character. sign is checked here because sign - 1 is used below.
        if (test == tests.end() || !end || *end != 0 || sign < 2)
            place.fail("\"" + text + "\" is no condition");
        condition.test = test->second;
        condition.parameter = parameterOf(place, text.substr(0, text.find_last_not_of(' ', sign - 1) + 1));
        return condition;
    }

    AnimatorPlan::ParameterKind kindOf(const AnimatorPlan::Condition& condition) const
    {
        return m_plan->parameters[condition.parameter].kind;
    }

    size_t parameterOf(const XmlPlace& place, const std::string& name) const
    {
        const int index = m_plan->parameter(animatorId(name));
        if (index < 0)
            place.fail("there is no parameter \"" + name + "\"");
        return static_cast<size_t>(index);
    }

    int floatParameter(const XmlPlace& place, const std::string& name) const
    {
        const size_t index = parameterOf(place, name);
        if (m_plan->parameters[index].kind != AnimatorPlan::ParameterKind::Float)
            place.fail(name + " is no float");
        return static_cast<int>(index);
    }

    // The search stays within the given layer, so a change can't lead into another one. Of two
    // states with the same name the first is found.
    static size_t stateOf(const XmlPlace& place, const AnimatorPlan::Layer& layer, const std::string& name)
    {
        for (size_t i = 0; i < layer.states.size(); ++i)
            if (layer.states[i].name == name)
                return i;
        place.fail("there is no state \"" + name + "\"");
    }

    XmlFile m_xml;
    std::shared_ptr<AnimatorPlan> m_plan = std::make_shared<AnimatorPlan>();
};

// readAnimatorPlan leaves the clips as names, so each is handed to need before the plan is
// returned.
const AssetLoader<AnimatorPlan> Loader({{"animators/", ".xml"}}, [](AssetFile& file) {
    auto plan = readAnimatorPlan(file.text(), file.path());
    for (AssetRef<Clip>& clip : plan->clips)
        file.need(clip);
    return plan;
});

} // namespace

// The reader lives for one call and holds the parsed file; the plan outlasts it, with names copied
// into strings of its own.
std::shared_ptr<AnimatorPlan> readAnimatorPlan(const std::string& text, const std::string& path)
{
    return AnimatorReader(text, path).read();
}

// Compares ids, not names. In a plan that was read the first hit is the only one, as readParameter
// refuses a second parameter with the same id.
int AnimatorPlan::parameter(AnimatorId id) const
{
    for (size_t i = 0; i < parameters.size(); ++i)
        if (parameters[i].id == id)
            return static_cast<int>(i);
    return -1;
}

} // namespace eng
