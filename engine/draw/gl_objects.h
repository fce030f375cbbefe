#pragma once

#include <epoxy/gl.h>
#include <glm/mat4x4.hpp>
#include <map>
#include <span>
#include <string>

// Owners of OpenGL objects. Only the renderer's own files include this.

class GlProgram
{
public:
    // Defines is put before both sources.
    GlProgram(std::string_view defines, std::string_view vertexSource, std::string_view fragmentSource);
    ~GlProgram();
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    void Use() const { glUseProgram(id); }
    void Set(const char* name, int value) const;
    void Set(const char* name, float value) const;
    void Set(const char* name, const glm::vec2& value) const;
    void Set(const char* name, const glm::vec3& value) const;
    void Set(const char* name, const glm::vec4& value) const;
    void Set(const char* name, const glm::mat4& value) const;

private:
    GLint Location(const char* name) const;

    GLuint id = 0;
    mutable std::map<std::string, GLint, std::less<>> locations;
};

struct GlAttribute
{
    int count;
    GLenum type;
    bool normalized; // whole numbers become 0..1 or -1..1
    int offset;
};

// A vertex and an index buffer that are filled anew each frame.
class GlStream
{
public:
    GlStream(std::span<const GlAttribute> attributes, int stride);
    ~GlStream();
    GlStream(const GlStream&) = delete;
    GlStream& operator=(const GlStream&) = delete;

    void Upload(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices);
    void Draw(std::uint32_t first, std::uint32_t count) const;

private:
    GLuint layout = 0;
    GLuint buffers[2] = {};
};

// Clears a part (lower left corner and size) of what is drawn into.
void GlClear(glm::ivec4 part, glm::vec4 color, GLbitfield buffers);
