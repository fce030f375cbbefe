/*
 * Draws a picture into an offscreen texture with depth and stencil, then runs a smoothing shader
 * over it on its way to another frame buffer. Begin comes first, then the drawing, then Finish.
 * The buffers are shared by pictures of different sizes: they grow but don't shrink, and a picture
 * uses their lower left part. Finish goes straight to the destination when the sizes agree, and
 * otherwise through a second buffer that is then stretched.
 */
#include "engine/draw/antialiased_target.h"

#include "engine/core/errors.h"

#include <glm/common.hpp>

AntialiasedTarget::~AntialiasedTarget()
{
    Free();
}

void AntialiasedTarget::Free()
{
    // OpenGL ignores the name 0 here, so this also works before anything was made.
    glDeleteFramebuffers(1, &frameBuffer);
    glDeleteTextures(1, &color);
    glDeleteRenderbuffers(1, &depth);
    glDeleteFramebuffers(1, &smoothedFrameBuffer);
    glDeleteRenderbuffers(1, &smoothed);
    // Zero tells Finish to make this buffer again at the new capacity. Make renews the other names
    // at once.
    smoothed = smoothedFrameBuffer = 0;
    glDeleteVertexArrays(1, &noVertices);
}

void AntialiasedTarget::Make(glm::ivec2 wanted)
{
    Free();
    capacity = wanted;
    glGenVertexArrays(1, &noVertices);
    glGenFramebuffers(1, &frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glGenTextures(1, &color);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, color);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, capacity.x, capacity.y);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    glGenRenderbuffers(1, &depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, capacity.x, capacity.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw InvalidOperationError("This computer can't draw a picture of that size.");
}

void AntialiasedTarget::Begin(glm::ivec2 wanted, glm::vec4 clearColor)
{
    // Each side grows on its own: 800x600 asked for 600x900 becomes 800x900, so views that take
    // turns don't rebuild it each time.
    if (wanted.x > capacity.x || wanted.y > capacity.y)
        Make(glm::max(capacity, wanted));
    size = wanted;
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glViewport(0, 0, size.x, size.y);
    // All of it: clearing a part takes longer.
    GlClear({0, 0, capacity}, clearColor, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void AntialiasedTarget::Smooth(GLuint to, glm::ivec4 viewport, glm::vec4 vignette)
{
    glBindFramebuffer(GL_FRAMEBUFFER, to);
    glViewport(viewport.x, viewport.y, viewport.z, viewport.w);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, color);
    program.Use();
    program.Set("picture", 0);
    // The shader gets the used size, as the texture may be larger.
    program.Set("size", glm::vec2(size));
    program.Set("pixels", glm::vec2(viewport.z, viewport.w));
    program.Set("vignette", vignette);
    glBindVertexArray(noVertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void AntialiasedTarget::Finish(GLuint to, glm::ivec4 viewport, bool covers, glm::vec4 vignette)
{
    // Nothing here turns the depth test on again. Whoever needs it next must do so.
    glDisable(GL_DEPTH_TEST);
    covers ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
    if (size == glm::ivec2(viewport.z, viewport.w))
        return Smooth(to, viewport, vignette);

    if (!smoothed)
    {
        glGenRenderbuffers(1, &smoothed);
        glBindRenderbuffer(GL_RENDERBUFFER, smoothed);
        // One more than the capacity, so that size + 1 still fits when a picture fills it: 800x600
        // needs 801x601.
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, capacity.x + 1, capacity.y + 1);
        glGenFramebuffers(1, &smoothedFrameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, smoothedFrameBuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, smoothed);
    }
    // Enlarging looks a pixel beyond the right and the upper edge, where a larger picture may have left something.
    Smooth(smoothedFrameBuffer, {0, 0, size + 1}, vignette);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothedFrameBuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, size.x, size.y, viewport.x, viewport.y, viewport.x + viewport.z, viewport.y + viewport.w,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    // The blit needed two bindings. Now the destination is bound for both, as Smooth leaves it on
    // the direct way.
    glBindFramebuffer(GL_FRAMEBUFFER, to);
}
