/*
 * Wraps OpenGL programs and streamed triangles in objects that delete what they made, and clears
 * parts of a frame buffer. A program compiles and links in its constructor, or throws with the
 * driver's log. Its Set methods write to the program in use, so Use must come before them. A
 * stream fixes its vertex layout once; Upload then replaces its contents, and Draw shows a range
 * of the indices.
 */
#include "engine/draw/gl_objects.h"

#include "engine/core/errors.h"

#include <glm/gtc/type_ptr.hpp>

static GLuint Compile(GLenum kind, std::string_view defines, std::string_view source)
{
    GLuint shader = glCreateShader(kind);
    // The version has to stand first in the source, so the defines come after it. The precisions
    // are needed because GLSL ES has no default for floats in fragment shaders, nor for these
    // samplers.
    const char* parts[] = {"#version 300 es\nprecision highp float;\nprecision highp sampler2DShadow;\n"
                           "precision highp sampler2DArray;\nprecision highp sampler3D;\n",
                           defines.data(), source.data()};
    // -1 means up to the closing zero. The other two are views, which needn't end with one, so
    // they pass their lengths.
    GLint lengths[] = {-1, GLint(defines.size()), GLint(source.size())};
    glShaderSource(shader, 3, parts, lengths);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (done)
        return shader;
    char text[2000] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    throw InvalidOperationError(std::string("A shader doesn't compile: ") + text);
}

GlProgram::GlProgram(std::string_view defines, std::string_view vertexSource, std::string_view fragmentSource)
{
    GLuint vertex = Compile(GL_VERTEX_SHADER, defines, vertexSource);
    GLuint fragment = Compile(GL_FRAGMENT_SHADER, defines, fragmentSource);
    id = glCreateProgram();
    glAttachShader(id, vertex);
    glAttachShader(id, fragment);
    glLinkProgram(id);
    // While attached they are only marked, and go with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint done = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &done);
    if (done)
        return;
    char text[2000] = "";
    glGetProgramInfoLog(id, sizeof text, nullptr, text);
    throw InvalidOperationError(std::string("The shaders don't fit together: ") + text);
}

GlProgram::~GlProgram()
{
    glDeleteProgram(id);
}

// Asks the driver once for each name. A uniform that the program lacks gives -1, which is
// remembered as well; OpenGL ignores a value set there.
GLint GlProgram::Location(const char* name) const
{
    auto found = locations.find(name);
    if (found == locations.end())
        found = locations.emplace(name, glGetUniformLocation(id, name)).first;
    return found->second;
}

// Also for samplers, whose value is the number of a texture unit.
void GlProgram::Set(const char* name, int value) const
{
    glUniform1i(Location(name), value);
}

void GlProgram::Set(const char* name, float value) const
{
    glUniform1f(Location(name), value);
}

void GlProgram::Set(const char* name, const glm::vec2& value) const
{
    glUniform2fv(Location(name), 1, glm::value_ptr(value));
}

void GlProgram::Set(const char* name, const glm::vec3& value) const
{
    glUniform3fv(Location(name), 1, glm::value_ptr(value));
}

void GlProgram::Set(const char* name, const glm::vec4& value) const
{
    glUniform4fv(Location(name), 1, glm::value_ptr(value));
}

void GlProgram::Set(const char* name, const glm::mat4& value) const
{
    // No transposing: glm stores columns one after the other, as OpenGL expects.
    glUniformMatrix4fv(Location(name), 1, GL_FALSE, glm::value_ptr(value));
}

GlStream::GlStream(std::span<const GlAttribute> attributes, int stride)
{
    glGenVertexArrays(1, &layout);
    glGenBuffers(2, buffers);
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    // The layout remembers this binding, so Upload and Draw need only bind the layout to get the
    // right indices.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    for (GLuint i = 0; i < attributes.size(); i++)
    {
        const GlAttribute& a = attributes[i];
        // Attributes get their locations from their order in the list, which must match that of
        // the shader's inputs.
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, a.count, a.type, a.normalized, stride,
                              reinterpret_cast<const void*>(std::intptr_t(a.offset)));
    }
    // Otherwise an index buffer bound later by someone else would end up in this layout.
    glBindVertexArray(0);
}

GlStream::~GlStream()
{
    glDeleteVertexArrays(1, &layout);
    glDeleteBuffers(2, buffers);
}

void GlStream::Upload(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices)
{
    // This must come first: the index data below goes to the buffer of whichever layout is bound.
    // The vertex buffer isn't part of that and is bound by itself.
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
}

void GlStream::Draw(std::uint32_t first, std::uint32_t count) const
{
    glBindVertexArray(layout);
    // The offset is in bytes, and an index takes four: first = 6 starts at byte 24.
    glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(std::uintptr_t(first) * 4));
}

void GlClear(glm::ivec4 part, glm::vec4 color, GLbitfield buffers)
{
    // Clearing heeds the scissor but not the viewport, so only this limits it to the part.
    // Afterwards the scissor test is off, even if it was on before.
    glEnable(GL_SCISSOR_TEST);
    glScissor(part.x, part.y, part.z, part.w);
    // With depth writing off, the depth buffer wouldn't be cleared.
    glDepthMask(GL_TRUE);
    // Colours are stored multiplied by their alpha: (1, 0.5, 0) at 0.5 becomes (0.5, 0.25, 0,
    // 0.5).
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(buffers);
    glDisable(GL_SCISSOR_TEST);
}
