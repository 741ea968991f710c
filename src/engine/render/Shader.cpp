/*
 * Builds a program of the graphics card from one source text and hands it values. The text is
 * compiled twice, as vertex and as fragment half, then linked; a failure throws with the driver's
 * own words. use has to come before set, since OpenGL writes uniforms to the program in use. Their
 * places are asked for once and then remembered.
 */
#include "engine/render/Shader.h"

#include "engine/base/Error.h"

#include <epoxy/gl.h>

#include <string>

namespace eng {

namespace {

// GLSL ES wants the version on the first line, so a source must not bring its own.
constexpr std::string_view Head = "#version 300 es\n"
                                  "precision highp float;\n"
                                  "precision highp int;\n"
                                  "precision highp sampler2D;\n"
                                  "precision highp sampler2DShadow;\n";

uint32_t compile(GLenum half, std::string_view name, std::string_view source)
{
    const std::string text
        = std::string(Head) + (half == GL_VERTEX_SHADER ? "#define VERTEX\n" : "") + std::string(source);
    const uint32_t shader = glCreateShader(half);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint succeeded = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &succeeded);
    if (!succeeded) {
        char complaint[2048];
        glGetShaderInfoLog(shader, sizeof complaint, nullptr, complaint);
        // The log goes with the shader, so it is read before this.
        glDeleteShader(shader);
        throw Error(ErrorKind::InvalidData, "shader " + std::string(name) + ": " + complaint);
    }
    return shader;
}

} // namespace

Shader::Shader(std::string_view name, std::string_view source)
{
    const uint32_t vertices = compile(GL_VERTEX_SHADER, name, source);
    const uint32_t pixels = compile(GL_FRAGMENT_SHADER, name, source);
    m_program = glCreateProgram();
    glAttachShader(m_program, vertices);
    glAttachShader(m_program, pixels);
    glLinkProgram(m_program);
    // Merely marks them: while attached they live on, until the program is deleted.
    glDeleteShader(vertices); // the program keeps them
    glDeleteShader(pixels);
    GLint succeeded = 0;
    glGetProgramiv(m_program, GL_LINK_STATUS, &succeeded);
    if (!succeeded) {
        char complaint[2048];
        glGetProgramInfoLog(m_program, sizeof complaint, nullptr, complaint);
        // The destructor doesn't run for an object whose constructor throws.
        glDeleteProgram(m_program);
        throw Error(ErrorKind::InvalidData, "shader " + std::string(name) + ": " + complaint);
    }
}

Shader::~Shader()
{
    glDeleteProgram(m_program);
}

void Shader::use() const
{
    glUseProgram(m_program);
}

int Shader::place(const char* name)
{
    const auto known = m_places.find(name);
    if (known != m_places.end())
        return known->second;
    // A name that the program lacks is remembered as -1, which glUniform ignores.
    return m_places[name] = glGetUniformLocation(m_program, name);
}

void Shader::set(const char* name, int value)
{
    glUniform1i(place(name), value);
}
void Shader::set(const char* name, float value)
{
    glUniform1f(place(name), value);
}
void Shader::set(const char* name, Vec2 value)
{
    glUniform2fv(place(name), 1, &value.x);
}
void Shader::set(const char* name, Vec3 value)
{
    glUniform3fv(place(name), 1, &value.x);
}
void Shader::set(const char* name, Vec4 value)
{
    glUniform4fv(place(name), 1, &value.x);
}
void Shader::set(const char* name, const Mat4& value)
{
    // GLM and OpenGL both store a matrix column by column, so nothing is transposed.
    glUniformMatrix4fv(place(name), 1, GL_FALSE, &value[0][0]);
}

} // namespace eng
