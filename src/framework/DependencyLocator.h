#pragma once

#include "core/Locatable.h"
#include "engine/types/Type.h"

#include <unordered_map>
#include <vector>

namespace Corvane {

/// Finds objects by their class, a base class or an interface. It holds them, but doesn't own them. The
/// answers are kept, so that a look-up costs one hash probe.
class DependencyLocator {
public:
    DependencyLocator() = default;
    DependencyLocator(const DependencyLocator&) = delete;
    DependencyLocator& operator=(const DependencyLocator&) = delete;

    void Register(Locatable& object);
    void Unregister(const Locatable& object);
    void UnregisterAll();

    /// The first that was registered, or none.
    template <class T> T* Get() const
    {
        const std::vector<void*>& found = Find<T>();
        return found.empty() ? nullptr : static_cast<T*>(found.front());
    }
    /// Throws when there is none: for what the caller can't do without.
    template <class T> T* Require() const
    {
        if (T* found = Get<T>())
            return found;
        ThrowMissing(typeid(T));
    }
    template <class T> bool Has() const { return Get<T>() != nullptr; }
    template <class T> std::vector<T*> GetAll() const
    {
        std::vector<T*> all;
        for (void* found : Find<T>())
            all.push_back(static_cast<T*>(found));
        return all;
    }
    /// Everything but components of scenes, in the order of registration.
    std::vector<Locatable*> GetAllBase() const;

private:
    using Cast = void* (*)(Locatable& object);
    struct Answer {
        Cast cast = nullptr;
        std::vector<void*> found;
    };

    template <class T> const std::vector<void*>& Find() const
    {
        static const char key = 0; // its address stands for T
        Answer& answer = m_Answers[&key];
        if (!answer.cast) {
            answer.cast = [](Locatable& object) -> void* { return dynamic_cast<T*>(&object); };
            Fill(answer);
        }
        return answer.found;
    }
    void Fill(Answer& answer) const;
    [[noreturn]] static void ThrowMissing(const std::type_info& type);

    std::vector<Locatable*> m_Objects;
    mutable std::unordered_map<const void*, Answer> m_Answers;
};

} // namespace Corvane
