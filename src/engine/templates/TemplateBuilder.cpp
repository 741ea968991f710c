/*
 * Builds a sleeping object tree from a template's elements in several passes. The first pass, from
 * `fill` downwards, makes or finds objects and components and sets plain values, while ids,
 * references and event calls are only collected, since they may name objects that come later in
 * the file. `build` then resolves those, enters the needed assets, runs the hooks after reading
 * and checks the components. Mistakes are gathered by `note` on the way and thrown together at two
 * points, so later passes work only on a tree without known mistakes.
 */
#include "engine/templates/TemplateBuilder.h"

#include "engine/assets/AssetLoader.h"
#include "engine/assets/Assets.h"
#include "engine/templates/EventBinding.h"
#include "engine/ui/Rectangle.h"

namespace eng {

namespace {

// `setOwn` refuses any attribute that isn't listed here, so a new one must be entered here as well
// as read. "id" and "template" are listed though `setOwn` itself doesn't use them.
constexpr std::string_view ObjectAttributes[] = {"id", "name", "template", "layer", "active", "position",
    "angles", "scale", "anchors", "pivot", "offsets", "size"};

bool isOneOf(std::span<const std::string_view> names, std::string_view name)
{
    return std::find(names.begin(), names.end(), name) != names.end();
}

// None when the attribute is absent, so callers can leave a copied value as it is; a wrong count
// of numbers is a mistake. For a `Vec4`, "0.5 1" becomes 0.5 1 0.5 1.
template <class Vector> std::optional<Vector> vectorOf(const XmlPlace& place, const char* name)
{
    if (!place.has(name))
        return {};
    std::vector<float> numbers;
    place.attempt([&] { numbers = parseNumbers(place.text(name)); });
    Vector vector;
    if (std::is_same_v<Vector, Vec4> && numbers.size() == 2) // a point instead of an area
        numbers = {numbers[0], numbers[1], numbers[0], numbers[1]};
    if (numbers.size() != static_cast<size_t>(Vector::length()))
        place.fail(std::string(name) + " should be " + std::to_string(Vector::length()) + " numbers");
    for (int i = 0; i < Vector::length(); ++i)
        vector[i] = numbers[static_cast<size_t>(i)];
    return vector;
}

} // namespace

std::unique_ptr<Object> TemplateBuilder::build(const XmlPlace& place)
{
    // A builder can be used again: what the last tree left must go, as these lists point into it.
    // The ids get a new object instead of being cleared, because a caller may still share the old
    // one through `ids()`.
    m_mistakes.clear();
    m_open.clear();
    m_bound.clear();
    m_changedObjects.clear();
    m_named.clear();
    m_changed.clear();
    m_ids = std::make_shared<TemplateIds>();

    auto root = createAsleep(place.has("name") ? place.text("name") : "Object");
    std::shared_ptr<const TemplateIds> inner;
    if (place.name() == "use") {
        const Object& used = m_text.used(place);
        inner = TemplateIds::of(used);
        copyAsleep(used, *root);
        // The root is itself the copy here, so ids that this file doesn't define are looked up in
        // the used template, without a prefix.
        m_ids->setRoot(inner);
    } else if (place.name() != "object" && place.name() != "scene") {
        place.fail("an <object> or <use> belongs here");
    }
    // Without ids from a used template there is nothing to change by id, so `fill` gets no scope
    // and treats all as new.
    const Scope scope{inner, *root, nullptr};
    fill(place, *root, inner ? &scope : nullptr);
    if (place.has("id"))
        m_ids->add(place.text("id"), *root, *root, inner);

    // Ids are stored as child positions, so they are entered once the tree is complete, and before
    // the two loops below, which look them up. Of two objects with one id, the later entry
    // replaces the earlier.
    for (const Named& named : m_named)
        m_ids->add(named.id, *root, *named.object, named.inner);
    for (const Open& open : m_open)
        note([&] { setReference(open, *root); });
    for (const Bound& bound : m_bound)
        note([&] { bound.place.attempt([&] { bind(bound, *root); }); });
    // Stops here before any hook sees a component with values missing or references unset.
    if (!m_mistakes.empty())
        throw Error(ErrorKind::InvalidData, m_mistakes);
    // Only components that this file mentions are visited; those that came with a used template
    // and weren't touched are passed over.
    for (const Changed& changed : m_changed) {
        const Type& type = typeOf(*changed.component);
        void* const whole = dynamic_cast<void*>(changed.component);
        type.forEachField(
            whole, [this](const Field& field, void* part) { needAssets(field.type(), field.in(part)); });
        if (type.afterReading)
            type.afterReading(whole);
    }
    // A loop of its own, so that each check sees all components after their `afterReading`.
    for (const Changed& changed : m_changed)
        if (const std::string mistake = s_componentCheck ? s_componentCheck(*changed.component) : "";
            !mistake.empty())
            note([&] { changed.place.fail(std::string(changed.place.name()) + " " + mistake); });
    if (!m_mistakes.empty())
        throw Error(ErrorKind::InvalidData, m_mistakes);
    return root;
}

void TemplateBuilder::setReference(const Open& open, Object& root) const
{
    Object* target = m_ids->find(root, open.id);
    if (!target)
        open.place.fail("nothing has the id \"" + open.id + "\"");
    // The reference itself finds what it needs on the object, such as a component of its type, and
    // answers false if there is none.
    if (!open.type.assign(open.handle, target))
        open.place.fail("#" + open.id + " has no " + open.type.targetName());
}

/// Instead of what a used template has bound to the event.
void TemplateBuilder::bind(const Bound& bound, Object& root) const
{
    Object& object = bound.source.object();
    // Bindings that came with a used template are taken over in order, and new ones are added only
    // when they run out. With two old ones and one new call, the first is bound anew and the
    // second unbound. An empty attribute therefore silences the event.
    std::vector<EventBinding*> old;
    for (Component* component : object.components())
        if (auto* binding = as<EventBinding>(component); binding && binding->isFor(bound.source, bound.event))
            old.push_back(binding);
    size_t count = 0;
    for (const BoundCall& call : parseCalls(bound.calls)) {
        const Object* target = m_ids->find(root, call.target);
        if (!target)
            throw Error(ErrorKind::InvalidData, "nothing has the id \"" + call.target + "\"");
        EventBinding& binding = count < old.size() ? *old[count] : object.add<EventBinding>();
        binding.bind(bound.source, bound.event, *target, call);
        ++count;
    }
    for (; count < old.size(); ++count)
        old[count]->unbind();
}

void TemplateBuilder::fill(const XmlPlace& place, Object& object, const Scope* scope)
{
    // Its own attributes come before the children: a child asks whether its parent has a
    // `Rectangle` to decide how its position is read. A <scene> only stands for its objects and
    // has no place of its own.
    if (place.name() != "scene")
        note([&] { setOwn(place, object); });
    // Each child has its own `note`, so a mistake in one doesn't hide those in its siblings.
    for (const XmlPlace& child : place.children())
        note([&] {
            if (child.name() == "object" || child.name() == "use")
                setChild(child, object, scope);
            else if (place.name() == "scene")
                child.fail("an <object> or <use> belongs here");
            else
                setComponent(child, object, scope ? Present::Copied : Present::JustMade);
        });
}

void TemplateBuilder::setOwn(const XmlPlace& place, Object& object)
{
    // An unknown attribute ends this method, so nothing of the object's own is set; `fill` still
    // goes on to the children.
    for (const auto& [name, value] : place.attributes())
        if (!isOneOf(ObjectAttributes, name))
            place.fail("an object has no \"" + std::string(name) + "\"");
    // Only what is written is set: on an object of a used template, the rest keeps the values that
    // it was copied with.
    if (place.has("name"))
        object.setName(place.text("name"));
    if (place.has("layer"))
        place.attempt([&] { object.setLayer(layerNamed(place.text("layer"))); });
    if (place.has("active"))
        place.attempt([&] { object.setActive(parseBool(place.text("active"))); });
    setPlace(place, object);
}

void TemplateBuilder::setPlace(const XmlPlace& place, Object& object)
{
    // One of these attributes is enough to give the object a `Rectangle`. The position then takes
    // two numbers; outside a canvas it takes three.
    const bool isInCanvas = object.get<Rectangle>() || (object.parent() && object.parent()->get<Rectangle>())
        || place.has("anchors") || place.has("offsets") || place.has("size") || place.has("pivot");
    if (isInCanvas)
        object.getOrAdd<Rectangle>().place({vectorOf<Vec4>(place, "anchors"), vectorOf<Vec2>(place, "pivot"),
            vectorOf<Vec4>(place, "offsets"), vectorOf<Vec2>(place, "size"),
            vectorOf<Vec2>(place, "position")});
    else if (const auto position = vectorOf<Vec3>(place, "position"))
        object.setLocalPosition(*position);
    if (const auto angles = vectorOf<Vec3>(place, "angles"))
        object.setLocalAngles(*angles);
    if (!place.has("scale"))
        return;
    std::vector<float> scale;
    place.attempt([&] { scale = parseNumbers(place.text("scale")); });
    // One number scales all axes: "2" gives 2 2 2. Otherwise `vectorOf` demands three; it can't
    // come back empty, as the attribute is there.
    object.setLocalScale(scale.size() == 1 ? Vec3(scale[0]) : *vectorOf<Vec3>(place, "scale"));
}

TemplateBuilder::Found TemplateBuilder::find(const std::string& id, const Object& parent, const Scope* scope)
{
    // Goes from the innermost copy outwards, so the nearest template that knows the id wins. The
    // object must also lie below the element's parent: an element can't reach over to another
    // branch. An empty id finds nothing.
    for (; scope && !id.empty(); scope = scope->outer)
        if (Object* there = scope->ids->find(scope->root, id); there && there->isBelow(parent))
            return {there, scope->ids->innerOf(id)};
    return {};
}

void TemplateBuilder::setChild(const XmlPlace& place, Object& parent, const Scope* scope)
{
    const std::string id = place.text("id");
    // Only an <object> can change what is there; a <use> makes a new copy even if its id is known.
    if (const Found there = place.name() == "object" ? find(id, parent, scope) : Found(); there.object) {
        if (!m_changedObjects.insert(there.object).second)
            place.fail("\"" + id + "\" is changed twice");
        const Scope inner{there.inner, *there.object, scope};
        // An object that is itself a copy opens a further scope, with the outer ones still
        // reachable. Any other keeps the present scope, so that elements in it can go on naming
        // objects of the same template. It gets no new id here: from outside, its path leads
        // through the copy, as in "bite/label".
        fill(place, *there.object, there.inner ? &inner : scope);
        return;
    }
    // Within a used template an id alone is taken as meant for an object that exists, so a
    // misspelt one is told here instead of quietly making an empty object. A name says that a new
    // one is wanted.
    if (scope && !id.empty() && place.name() == "object" && !place.has("name"))
        place.fail("the used template has no \"" + id + "\"; a new object needs a name");
    Object& child = createAsleep(place.has("name") ? place.text("name")
            : !id.empty()                          ? id
                                                   : "Object",
        parent);
    std::shared_ptr<const TemplateIds> inner;
    if (place.name() == "use") {
        const Object& used = m_text.used(place);
        copyAsleep(used, child);
        inner = TemplateIds::of(used);
    }
    if (!id.empty())
        m_named.push_back({&child, id, inner});
    // No outer scope is needed: the child is new, so no object of the surrounding copies lies
    // below it.
    const Scope own{inner, child, nullptr};
    fill(place, child, inner ? &own : nullptr);
}

void TemplateBuilder::setComponent(const XmlPlace& place, Object& object, Present present)
{
    const Type* type = nullptr;
    place.attempt([&] { type = &Type::require(place.name(), typeOf<Component>()); });
    Component* component = nullptr;
    for (Component* there : object.components()) {
        // In a copy a derived class fits too, so <Button> reaches a special button; on a new
        // object only the exact class does.
        const bool fits = present == Present::Copied ? typeOf(*there).isA(*type) : &typeOf(*there) == type;
        // Components that an earlier element has set are skipped. Two elements of one class thus
        // set two components, the second being added if there is only one.
        if (fits && std::ranges::find(m_changed, there, &Changed::component) == m_changed.end()) {
            component = there;
            break;
        }
    }
    if (!component)
        component = &object.add(*type);
    // The component's real type is used, not the element's, so fields of a derived class can be
    // set through its base's name. `dynamic_cast<void*>` gives the start of the whole object,
    // which goes with that type.
    setFields(place, typeOf(*component), dynamic_cast<void*>(component));
    // Events are only noted, as their targets may not exist yet.
    for (const auto& [name, value] : place.attributes())
        if (void* part = dynamic_cast<void*>(component); typeOf(*component).findEvent(name, part))
            m_bound.push_back({place, *component, std::string(name), std::string(value)});
    m_changed.push_back({component, place});
}

void TemplateBuilder::setFields(const XmlPlace& place, const Type& type, void* object)
{
    // Events are left to `setComponent`, and "class" to `setElement`, which has already used it to
    // choose the type.
    for (const auto& [name, value] : place.attributes())
        if (void* part = object; name != "class" && !type.findEvent(name, part))
            note([&] { setField(place, type, object, name, value); });
    std::vector<std::string_view> set;
    for (const XmlPlace& element : place.children())
        note([&] {
            if (isOneOf(set, element.name())) // the first one's references lead into what it made
                element.fail(std::string(element.name()) + " is there twice");
            set.push_back(element.name());
            void* part = object;
            const Field* field = type.find(element.name(), part);
            if (!field)
                element.fail(type.name + " has no field " + std::string(element.name()));
            setElement(element, field->type(), field->in(part));
        });
}

void TemplateBuilder::setField(
    const XmlPlace& place, const Type& type, void* object, std::string_view name, std::string_view value)
{
    void* part = object;
    const Field* field = type.find(name, part);
    if (!field)
        place.fail(type.name + " has no field " + std::string(name));
    setText(place, field->type(), field->in(part), name, value);
}

void TemplateBuilder::setText(
    const XmlPlace& place, const ValueType& type, void* value, std::string_view name, std::string_view text)
{
    using Kind = ValueType::Kind;
    // Errors from parsing know only the text; `attempt` is where they meet the element that it
    // came from.
    place.attempt([&] {
        switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = parseBool(text);
            break;
        case Kind::Integer:
            static_cast<const IntegerValue&>(type).set(value, parseWhole(text));
            break;
        case Kind::Enumeration: {
            const auto& enumeration = static_cast<const EnumerationValue&>(type);
            enumeration.set(value, enumeration.names().valueOf(text));
            break;
        }
        case Kind::Float: {
            const std::vector<float> numbers = parseNumbers(text);
            if (numbers.size() != 1)
                throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" should be a number");
            static_cast<const FloatValue&>(type).set(value, numbers[0]);
            break;
        }
        case Kind::Numbers: {
            const auto& vector = static_cast<const NumbersValue&>(type);
            const std::vector<float> numbers = parseNumbers(text);
            if (numbers.size() != vector.names().size() && numbers.size() != 1)
                throw Error(ErrorKind::InvalidData,
                    "\"" + std::string(text) + "\" should be " + std::to_string(vector.names().size())
                        + " numbers");
            // One number fills all parts: "1" for three of them gives 1 1 1.
            for (size_t i = 0; i < vector.names().size(); ++i)
                vector.set(value, i, numbers[numbers.size() == 1 ? 0 : i]);
            break;
        }
        case Kind::Text:
            static_cast<const TextValue&>(type).set(value, text);
            // Plain texts share this kind, so the cast picks out the addresses. An empty address
            // is allowed and means no asset.
            if (dynamic_cast<const AssetAddressValue*>(&type) && !text.empty() && !known(text))
                throw Error(ErrorKind::MissingAsset, "missing asset: " + std::string(text));
            if (s_check)
                if (const std::string mistake
                    = s_check(static_cast<const TextValue&>(type), name, std::string(text));
                    !mistake.empty())
                    throw Error(ErrorKind::InvalidData, std::string(name) + " " + mistake);
            break;
        case Kind::Optional: {
            const auto& optional = static_cast<const OptionalValue&>(type);
            // The value must exist before it can be set, so it is made first and then read as its
            // own kind, which may be any of these.
            setText(place, optional.element(), optional.emplace(value), name, text);
            break;
        }
        case Kind::Reference:
            if (text.empty()) { // none, whatever a used template has there
                static_cast<const ReferenceValue&>(type).assign(value, nullptr);
                break;
            }
            if (text[0] != '#')
                throw Error(
                    ErrorKind::InvalidData, "\"" + std::string(text) + "\" should be the #id of an object");
            // The field's address is kept until `build` resolves it, so its storage mustn't move
            // before then.
            m_open.push_back(
                {place, static_cast<const ReferenceValue&>(type), value, std::string(text.substr(1))});
            break;
        case Kind::Owned: { // one of that class, as it is made
            const auto& owned = static_cast<const OwnedValue&>(type);
            owned.make(value, &Type::require(text, owned.base()));
            break;
        }
        // Kinds made of several values, such as lists and records, can't be written as one
        // attribute.
        default:
            throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\": an element belongs here");
        }
    });
}

void TemplateBuilder::setElement(const XmlPlace& place, const ValueType& type, void* value)
{
    using Kind = ValueType::Kind;
    if (type.kind == Kind::Record) {
        setFields(place, static_cast<const RecordValue&>(type).type(), value);
    } else if (type.kind == Kind::List) {
        const auto& list = static_cast<const ListValue&>(type);
        const std::vector<XmlPlace> items = place.children();
        // The list gets as many items as there are elements, whatever a used template had: three
        // before and one element now leave one, and no elements leave none. The items' element
        // names aren't looked at.
        list.resize(value, items.size()); // once: references into it must hold
        for (size_t i = 0; i < items.size(); ++i)
            setElement(items[i], list.element(), list.at(value, i));
    } else if (type.kind == Kind::Optional) {
        const auto& optional = static_cast<const OptionalValue&>(type);
        setElement(place, optional.element(), optional.emplace(value));
    } else if (type.kind == Kind::Owned) {
        const auto& owned = static_cast<const OwnedValue&>(type);
        // Without a "class" attribute the base itself is made; with one, it must be a class that
        // `require` accepts for that base.
        const Type* made = &owned.base();
        place.attempt([&] {
            if (place.has("class"))
                made = &Type::require(place.text("class"), owned.base());
            owned.make(value, made);
        });
        setFields(place, *made, owned.get(value).object);
    } else {
        // A single value written as an element has its text in "value": in a list of numbers, an
        // item with value="3" ends here and sets 3.
        setText(place, type, value, place.name(), place.text("value"));
    }
}

// Walks down through records, lists, optionals and owned objects, since an address can lie at any
// depth. Addresses without a request are passed over, and so are empty optionals and owned values.
void TemplateBuilder::needAssets(const ValueType& type, void* value)
{
    using Kind = ValueType::Kind;
    if (type.kind == Kind::Text) {
        const auto* address = dynamic_cast<const AssetAddressValue*>(&type);
        if (address && address->request())
            m_file.need(*address, value);
    } else if (type.kind == Kind::Record) {
        static_cast<const RecordValue&>(type).type().forEachField(
            value, [this](const Field& field, void* part) { needAssets(field.type(), field.in(part)); });
    } else if (type.kind == Kind::List) {
        const auto& list = static_cast<const ListValue&>(type);
        for (size_t i = 0; i < list.size(value); ++i)
            needAssets(list.element(), list.at(value, i));
    } else if (type.kind == Kind::Optional) {
        const auto& optional = static_cast<const OptionalValue&>(type);
        if (const void* element = optional.get(value))
            needAssets(optional.element(), const_cast<void*>(element));
    } else if (type.kind == Kind::Owned) {
        if (const TypedObject owned = static_cast<const OwnedValue&>(type).get(value); owned.object)
            owned.type->forEachField(owned.object,
                [this](const Field& field, void* part) { needAssets(field.type(), field.in(part)); });
    }
}

} // namespace eng
