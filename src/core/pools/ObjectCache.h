#pragma once

#include "core/pools/ICacheObject.h"
#include "core/pools/IdleQueue.h"
#include "engine/tasks/Wait.h"

#include <unordered_map>
#include <unordered_set>

namespace Corvane {

/// Keeps copies of templates, so that a battle can show and hide hundreds a second without making any. A copy
/// belongs to its caller between `Get` and `Return`. It comes switched off, wherever it was left: place it,
/// then switch it on. Handles that others took read as gone once it has returned.
///
///     class CoinCache final : public ObjectCache<CoinCacheKey, eng::Object>
template <class NAME, class TYPE> class ObjectCache { // TYPE: a component class, or eng::Object
public:
    ObjectCache() = default;
    ObjectCache(const ObjectCache&) = delete;
    ObjectCache& operator=(const ObjectCache&) = delete;
    virtual ~ObjectCache() { m_Filling.cancel(); }

    /// Makes copies ahead, at once. The first template of a name stays; it must outlive its use here.
    void Allocate(const NAME& name, TYPE& templateObject, int count)
    {
        for (Shelf& shelf = Prepare(name, templateObject, count); count > 0; --count)
            Make(name, shelf);
    }
    /// The same over several frames, for the many that a run needs. `Get` may be called meanwhile; `Clear`
    /// cancels it.
    eng::Task<> AllocateAsync(const NAME& name, TYPE& templateObject, int count)
    {
        Prepare(name, templateObject, count);
        return Fill(name, count, m_Filling.token());
    }
    bool HasTemplate(const NAME& name) const { return m_Shelves.contains(name); }
    int Count(const NAME& name) const // of the idle ones
    {
        const auto found = m_Shelves.find(name);
        return found == m_Shelves.end() ? 0 : found->second.Idle.Count();
    }

    /// Makes a copy when none is idle. None, with an error in the log, for a name without a template.
    TYPE* Get(const NAME& name)
    {
        const auto found = m_Shelves.find(name);
        if (found == m_Shelves.end()) {
            if (m_Missed.insert(name).second) // battles ask in every frame
                eng::logError("No template was found for " + TextOf(name) + " in " + m_Name);
            return nullptr;
        }
        Shelf& shelf = found->second;
        if (TYPE* idle = shelf.Idle.Take())
            return idle;
        Make(name, shelf);
        return shelf.Idle.Take();
    }
    /// An idle copy or none.
    TYPE* TryGet(const NAME& name)
    {
        const auto found = m_Shelves.find(name);
        return found == m_Shelves.end() ? nullptr : found->second.Idle.Take();
    }

    /// A copy of a name that was cleared meanwhile is destroyed. None is fine.
    void Return(const NAME& name, TYPE* copy)
    {
        if (!copy || ObjectOf(*copy).isDying())
            return;
        const auto found = m_Shelves.find(name);
        if (found == m_Shelves.end()) {
            Destroy(*copy);
            return;
        }
        if (found->second.Idle.Has(*copy)) {
            eng::logError("A copy came back twice to " + m_Name, copy);
            return;
        }
        eng::Object& object = ObjectOf(*copy);
        eng::endLife(object);
        if (object.parent() != m_Holder.get())
            object.setParent(m_Holder.get(), eng::KeepPlace::Local);
        object.setActive(m_Idle == Idle::SwitchedOn);
        found->second.Idle.Add(*copy);
    }

    /// Destroys the idle copies and forgets all names; copies that are out follow when they come back.
    void Clear()
    {
        std::exchange(m_Filling, {}).cancel();
        for (auto& [name, shelf] : std::exchange(m_Shelves, {}))
            while (TYPE* copy = shelf.Idle.Take())
                Destroy(*copy);
    }

protected:
    enum class Lives { WithScene, AcrossScenes };
    enum class Idle { SwitchedOff, SwitchedOn };

    /// First of all. Idle copies lie below a new object of that name.
    void Initialize(std::string_view name, Lives lives = Lives::WithScene, Idle idle = Idle::SwitchedOff)
    {
        m_Name = name;
        m_Idle = idle;
        m_Holder = &eng::create(name);
        if (lives == Lives::AcrossScenes)
            eng::keep(*m_Holder);
    }

    /// Once for each copy: tells it what it needs to know.
    virtual void OnNewInstance(const NAME& name, TYPE& newInstance) = 0;

private:
    static constexpr int CopiesInOneFrame = 4; // of each name: some 50 are filled at the same time

    struct Shelf {
        eng::Handle<TYPE> Template;
        IdleQueue<TYPE> Idle;
    };
    Shelf& Prepare(const NAME& name, TYPE& templateObject, int count)
    {
        Shelf& shelf = m_Shelves.try_emplace(name, Shelf{&templateObject, {}}).first->second;
        shelf.Idle.Reserve(shelf.Idle.Count() + count);
        return shelf;
    }
    eng::Task<> Fill(NAME name, int count, eng::CancelToken token)
    {
        for (int made = 0; made < count; ++made) {
            if (made > 0 && made % CopiesInOneFrame == 0)
                co_await eng::nextFrame(token);
            Make(name, m_Shelves.at(name));
        }
    }
    void Make(const NAME& name, Shelf& shelf)
    {
        TYPE& copy
            = eng::copy(*shelf.Template, m_Holder.get(), eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
        if (m_Idle == Idle::SwitchedOn)
            ObjectOf(copy).setActive(true);
        shelf.Idle.Add(copy);
        OnNewInstance(name, copy);
        if (auto* pooled = ObjectOf(copy).template get<ICacheObject>())
            pooled->OnNewInstance();
    }

    static eng::Object& ObjectOf(TYPE& copy)
    {
        if constexpr (std::is_same_v<TYPE, eng::Object>)
            return copy;
        else
            return copy.object();
    }
    static std::string TextOf(const NAME& name)
    {
        if constexpr (std::is_enum_v<NAME>)
            return eng::nameOf(name);
        else if constexpr (std::is_integral_v<NAME>)
            return std::to_string(name);
        else
            return name.ToString();
    }
    static void Destroy(TYPE& copy)
    {
        if (auto* pooled = ObjectOf(copy).template get<ICacheObject>())
            pooled->OnBeforeDestroy();
        eng::destroy(&ObjectOf(copy));
    }

    std::string m_Name;
    Idle m_Idle = Idle::SwitchedOff;
    eng::Handle<eng::Object> m_Holder;
    std::unordered_map<NAME, Shelf> m_Shelves;
    std::unordered_set<NAME> m_Missed; // told in the log
    eng::CancelSource m_Filling;
};

} // namespace Corvane
