/*
 * Holds the open scenes and leads the objects in them through their lives. A tree built asleep is
 * attached by `wake`, gets `created` from the top down and is then made active. Components that
 * want frame hooks enter the `Round` lists through `joinUpdates`, and `update` and `lateUpdate`
 * walk these by id. `destroy` only marks and queues what is awake, so loops that are still running
 * keep valid pointers. `removeDestroyed` later calls the last hooks, deletes the queued things and
 * then drops the closed scenes.
 */
#include "engine/objects/Scene.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <utility>

namespace eng {

/// Sorted by creation. Those that stop running leave at their next turn; new ones wait for the next round.
/// Nothing is allocated once the lists have grown.
class Scenes::Round {
public:
    void join(Component& component) { m_joining.push_back({component.id(), &component}); }

    // Merges from the back, so that no entry is overwritten before it has moved and no second list
    // is needed. With ids 2 and 5 listed and 3 joining, the list grows to three places: 5 moves to
    // the last, 3 takes the middle, and the loop ends with 2 already in place.
    void takeIn()
    {
        if (m_joining.empty())
            return;
        std::sort(m_joining.begin(), m_joining.end(), [](Entry a, Entry b) { return a.id < b.id; });
        size_t old = m_entries.size(), fresh = m_joining.size();
        m_entries.resize(old + fresh);
        for (size_t place = m_entries.size(); fresh > 0;) {
            const bool takeOld = old > 0 && m_entries[old - 1].id > m_joining[fresh - 1].id;
            m_entries[--place] = takeOld ? m_entries[--old] : m_joining[--fresh];
        }
        m_joining.clear();
    }

    // Closes gaps as it walks: `kept` never passes `i`, so an entry is read before its place is
    // written. What `call` switches on goes to `m_joining`, so `m_entries` doesn't grow under the
    // loop.
    template <class Call> void visit(bool Component::* isListed, Call&& call)
    {
        size_t kept = 0;
        for (size_t i = 0; i < m_entries.size(); ++i) {
            const Entry entry = m_entries[i];
            if (!entry.component)
                continue;
            if (!entry.component->isRunning()) {
                // Cleared along with the entry, so that `joinUpdates` can list it again. One that
                // stops and resumes before its turn keeps both its flag and its place.
                entry.component->*isListed = false;
                continue;
            }
            m_entries[kept++] = entry;
            call(*entry.component);
        }
        m_entries.resize(kept);
    }

    void forget(const Component& component)
    {
        // In the sorted list an entry is only emptied, since erasing would shift the places a
        // `visit` counts by; the next `visit` drops it. `visit` doesn't read `m_joining`, so
        // entries can be erased there.
        for (std::vector<Entry>* list : {&m_entries, &m_joining})
            for (Entry& entry : *list)
                if (entry.component == &component)
                    entry.component = nullptr;
        std::erase_if(m_joining, [](Entry entry) { return !entry.component; });
    }

private:
    struct Entry {
        uint64_t id = 0;
        Component* component = nullptr;
    };
    std::vector<Entry> m_entries, m_joining;
};

Scenes::Scenes()
    : m_updates(std::make_unique<Round>())
    , m_lateUpdates(std::make_unique<Round>())
{
    m_kept.m_name = "kept";
    // The first scene opened becomes the active one, so `active` has something to return from the
    // start.
    open("empty");
}

Scenes::~Scenes()
{
    for (const auto& scene : m_scenes)
        for (Object* object : scene->m_roots)
            destroy(object);
    // Kept objects are destroyed only after this, so the last hooks of the others can still reach
    // them.
    removeDestroyed();
    for (Object* object : m_kept.m_roots)
        destroy(object);
    removeDestroyed();
}

Scene& Scenes::open(std::string_view name)
{
    auto scene = std::make_unique<Scene>();
    scene->m_name = name;
    m_scenes.push_back(std::move(scene));
    if (!m_active)
        m_active = m_scenes.back().get();
    return *m_scenes.back();
}

void Scenes::close(Scene& scene)
{
    // A second call for the same scene does nothing, so it is listed in `m_closing` once.
    if (!std::exchange(scene.m_loaded, false))
        return;
    for (Object* object : scene.m_roots)
        destroy(object);
    m_closing.emplace_back(&scene);
    Slots::gone(scene);
    if (m_active != &scene)
        return;
    // The loop runs on after a match: of several loaded scenes, the one opened last becomes
    // active.
    for (const auto& other : m_scenes)
        if (other->m_loaded)
            m_active = other.get();
}

Scene* Scenes::find(std::string_view name) const
{
    // Closed scenes stay in the list until `removeDestroyed`, hence the look at `m_loaded`. Of
    // equal names the one opened first is found.
    for (const auto& scene : m_scenes)
        if (scene->m_loaded && scene->m_name == name)
            return scene.get();
    return nullptr;
}

void Scenes::call(Component& component, Hook hook)
{
    guard(&component, [&] { (component.*hook)(); });
}

void Scenes::joinUpdates(Component& component)
{
    const uint32_t hooks = component.m_type->hooks;
    // No flag guards this list, so a component can be in it twice; `update` skips the second entry
    // because `m_wasStarted` is set by then.
    if ((hooks & HasStart) && !component.m_wasStarted)
        m_starting.push_back(&component);
    if ((hooks & HasUpdate) && !component.m_inUpdates) {
        component.m_inUpdates = true;
        m_updates->join(component);
    }
    if ((hooks & HasLateUpdate) && !component.m_inLateUpdates) {
        component.m_inLateUpdates = true;
        m_lateUpdates->join(component);
    }
}

void Scenes::update()
{
    m_updates->takeIn(); // before any `start`, so that what that switches on waits for its own
    // What a `start` switches on lands in the other list and gets its own `start` in the next
    // frame. `forget` doesn't search `m_startingNow`, so `removeDestroyed` must not run during the
    // loop below.
    m_startingNow.swap(m_starting);
    std::sort(m_startingNow.begin(), m_startingNow.end(),
        [](const Component* a, const Component* b) { return a->id() < b->id(); });
    for (Component* component : m_startingNow) {
        if (!component->m_running || component->m_wasStarted)
            continue; // it comes back when it is switched on again
        component->m_wasStarted = true;
        call(*component, &Component::start);
    }
    m_startingNow.clear();
    m_updates->visit(
        &Component::m_inUpdates, [this](Component& component) { call(component, &Component::update); });
}

void Scenes::lateUpdate()
{
    m_lateUpdates->takeIn();
    m_lateUpdates->visit(&Component::m_inLateUpdates,
        [this](Component& component) { call(component, &Component::lateUpdate); });
}

template <class Call> void Scenes::tellRunning(uint32_t hook, Call&& call)
{
    // Collected first, because hooks may change the trees. Whether a component runs is asked just
    // before its call, so one that an earlier hook switched off is passed over.
    std::vector<Component*> all;
    for (const auto& scene : m_scenes)
        for (const Object* root : scene->m_roots)
            root->below(all);
    for (const Object* root : m_kept.m_roots)
        root->below(all);
    for (Component* component : all)
        if ((component->m_type->hooks & hook) && component->m_running)
            guard(component, [&] { call(*component); });
}

void Scenes::tellPaused(bool paused)
{
    tellRunning(HasAppPaused, [paused](Component& component) { component.appPaused(paused); });
}

void Scenes::tellFocused(bool focused)
{
    tellRunning(HasAppFocused, [focused](Component& component) { component.appFocused(focused); });
}

void Scenes::tellResized(Object& object)
{
    // Counted by index with the size read anew, as a hook may add components and move the list's
    // storage.
    for (size_t i = 0; i < object.m_components.size(); ++i) {
        Component& component = *object.m_components[i];
        if ((component.m_type->hooks & HasResized) && component.m_running)
            call(component, &Component::resized);
    }
}

// Clears `m_asleep` before any hook, so that a hook destroying this object queues it instead of
// deleting it under the loop. Children not yet reached are still asleep, and destroying one takes
// it out of `m_children` at once; the index loop allows for that.
void Scenes::createAll(Object& object)
{
    object.m_asleep = false;
    for (size_t i = 0; i < object.m_components.size(); ++i) {
        Component& component = *object.m_components[i];
        if (std::exchange(component.m_wasCreated, true))
            continue; // added by a hook of this very tree
        call(component, &Component::created);
    }
    for (size_t i = 0; i < object.m_children.size(); ++i)
        createAll(*object.m_children[i]);
}

void Scenes::destroyAll(Object& object)
{
    // A component whose `created` never ran gets no `destroyed` either.
    for (Component* component : object.m_components)
        if (component->m_wasCreated)
            call(*component, &Component::destroyed);
    for (Object* child : object.m_children)
        destroyAll(*child);
}

void Scenes::forget(Component& component)
{
    // `visit` clears these flags when it drops an entry, so an unset flag means that there is
    // nothing to search for.
    if (component.m_inUpdates)
        m_updates->forget(component);
    if (component.m_inLateUpdates)
        m_lateUpdates->forget(component);
    if (component.m_type->hooks & HasStart)
        std::erase(m_starting, &component); // the `start` of another may have put it there once more
    component.ended();
}

void Scenes::removeComponent(Component& component)
{
    component.setEnabled(false);
    if (component.m_wasCreated)
        call(component, &Component::destroyed);
    // Comes after the hooks, which could still put the component into a list, and before the
    // delete, which would leave a dead pointer there.
    forget(component);
    std::erase(component.m_object->m_components, &component);
    delete &component;
}

void Scenes::removeObject(Object& object)
{
    object.setActive(false);
    destroyAll(object);
    const auto forgetAll = [this](const auto& self, Object& tree) -> void {
        tree.ended();
        for (Component* component : tree.m_components)
            forget(*component);
        for (Object* child : tree.m_children)
            self(self, *child);
    };
    forgetAll(forgetAll, object);
    object.detach();
    delete &object;
}

void Scenes::removeDestroyed()
{
    // Hooks may destroy more: go on until nothing is left.
    while (!m_dyingObjects.empty() || !m_dyingComponents.empty()) {
        // Components go before objects: `removeComponent` still needs the component's object,
        // which may itself be queued.
        if (!m_dyingComponents.empty()) {
            Component* component = m_dyingComponents.back();
            m_dyingComponents.pop_back();
            removeComponent(*component);
            continue;
        }
        // Taken from the front, because a child destroyed before its parent must also be removed
        // first: it detaches from a parent that has to exist still.
        Object* object = m_dyingObjects.front();
        m_dyingObjects.erase(m_dyingObjects.begin());
        removeObject(*object);
    }
    // The list is emptied before the loop, so a scene closed by a listener of `unloaded` waits for
    // the next call. The handles already read as gone, hence `raw`.
    for (const Handle<Scene>& scene : std::exchange(m_closing, {})) {
        scene.raw()->ended();
        std::erase_if(m_scenes, [&](const auto& open) { return open.get() == scene.raw(); });
        unloaded.tell(scene);
    }
}

// --- life of objects

std::unique_ptr<Object> createAsleep(std::string_view name)
{
    std::unique_ptr<Object> object(new Object(name));
    object->m_asleep = true;
    return object;
}

Object& createAsleep(std::string_view name, Object& parent)
{
    Object* object = createAsleep(name).release();
    object->attach(&parent, nullptr, SIZE_MAX);
    return *object;
}

Object& wake(std::unique_ptr<Object> tree, Object* parent, Scene* scene)
{
    Object& object = *tree.release();
    Scenes& scenes = Scenes::current();
    if (parent && parent->m_asleep) { // joins a sleeping tree and sleeps on with it
        object.attach(parent, nullptr, SIZE_MAX);
        return object;
    }
    // A parent's scene goes before the one asked for, and the active scene is used when neither is
    // given.
    object.attach(parent, parent ? parent->m_scene : scene ? scene : &scenes.active(), SIZE_MAX);
    scenes.createAll(object);
    object.refreshActive();
    return object;
}

void wakeChildren(std::unique_ptr<Object> holder, Scene& scene)
{
    // A copy, since `detach` takes each child out of the holder's own list.
    const std::vector<Object*> children(holder->m_children);
    const std::vector<Handle<Object>> roots(children.begin(), children.end()); // hooks may destroy them
    for (Object* root : children) {
        root->detach();
        root->attach(nullptr, &scene, SIZE_MAX);
    }
    // All roots are attached before the first `created`, and all are created before the first
    // becomes active, so their hooks can find one another.
    for (const Handle<Object>& root : roots)
        if (root)
            Scenes::current().createAll(*root);
    for (const Handle<Object>& root : roots)
        if (root)
            root->refreshActive();
}

namespace {

void markGone(Object& object, const auto& mark)
{
    mark(object);
    for (Object* child : object.children())
        markGone(*child, mark);
}

} // namespace

void destroy(Object* object)
{
    if (!object || object->m_dying)
        return;
    // No hooks have run for a sleeping tree, so none are owed and it needn't wait.
    if (object->m_asleep) {
        object->detach();
        delete object;
        return;
    }
    // The whole tree is marked but only its top is queued; `removeObject` reaches the rest from
    // there.
    markGone(*object, [](Object& dying) {
        dying.m_dying = true;
        Slots::gone(dying);
        for (Component* component : dying.m_components)
            Slots::gone(*component);
    });
    Scenes::current().m_dyingObjects.push_back(object);
}

void destroy(Component* component)
{
    // `m_dying` isn't set on the components of a dying object, so the object has to be asked too.
    if (!component || component->m_dying || component->m_object->m_dying)
        return;
    component->m_dying = true;
    Slots::gone(*component);
    Scenes::current().m_dyingComponents.push_back(component);
}

void endLife(Object& object)
{
    markGone(object, [](Object& ended) {
        Slots::endLife(ended);
        for (Component* component : ended.components())
            Slots::endLife(*component);
    });
}

void keep(Object& object)
{
    // `close` destroys the roots of its own scene, so a tree moved to the kept scene outlives it.
    object.setParent(nullptr);
    object.detach();
    object.attach(nullptr, &Scenes::current().kept(), SIZE_MAX);
}

} // namespace eng
