#pragma once

#include "engine/base/Values.h"

#include <string>
#include <string_view>
#include <unordered_map>

namespace eng {

/// A program of the graphics card. Its file holds both halves: what only the vertices need stands between
/// `#ifdef VERTEX` and `#endif`. Owned by the device.
class Shader {
public:
    Shader(std::string_view name, std::string_view source); // throws "invalid data" with what the driver says
    ~Shader();
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = delete;

    void use() const;
    /// Of the program in use; values for names that it doesn't have are ignored.
    void set(const char* name, int value);
    void set(const char* name, float value);
    void set(const char* name, Vec2 value);
    void set(const char* name, Vec3 value);
    void set(const char* name, Vec4 value);
    void set(const char* name, const Mat4& value);

private:
    int place(const char* name);

    uint32_t m_program = 0;
    std::unordered_map<std::string_view, int>
        m_places; // the names are literals or live as long as the program
};

} // namespace eng
