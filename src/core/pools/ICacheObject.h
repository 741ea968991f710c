#pragma once

namespace Corvane {

/// What a pooled component may hear of its pool.
class ICacheObject {
public:
    virtual void OnNewInstance() { } // once, when the copy was made
    virtual void OnBeforeDestroy() = 0; // once, when the pool destroys it

protected:
    ~ICacheObject() = default;
};

} // namespace Corvane
