#pragma once

#include "engine/base/Error.h"

#include <typeinfo>

namespace eng {

/// A part of the engine of which one exists at a time, while an `Engine` lives.
template <class Part> class Single {
public:
    Single(const Single&) = delete;
    Single& operator=(const Single&) = delete;

    static Part& current()
    {
        if (!s_current)
            throw Error(ErrorKind::InvalidState, std::string("no engine is running: ") + typeid(Part).name());
        return *s_current;
    }
    static Part* currentOrNone() { return s_current; }

protected:
    Single() { s_current = static_cast<Part*>(this); }
    ~Single() { s_current = nullptr; }

private:
    static inline Part* s_current = nullptr;
};

} // namespace eng
