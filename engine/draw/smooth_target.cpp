/*
 * Keeps a colour texture and a depth buffer that a picture is drawn into, and then draws that
 * texture through a smoothing shader into another frame buffer. Open comes first and leaves its
 * own frame buffer bound for the drawing in between; Finish reads what landed in the texture. The
 * GL objects stay from one picture to the next as long as the size does.
 */
#include "engine/draw/smooth_target.h"

#include "engine/core/errors.h"

SmoothTarget::~SmoothTarget()
{
    Free();
}

void SmoothTarget::Free()
{
    glDeleteFramebuffers(1, &frameBuffer);
    glDeleteTextures(1, &color);
    glDeleteRenderbuffers(1, &depth);
    glDeleteVertexArrays(1, &empty);
}

void SmoothTarget::Open(glm::ivec2 wanted)
{
    if (wanted != size)
    {
        Free();
        size = wanted;
        glGenVertexArrays(1, &empty);
        glGenFramebuffers(1, &frameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
        glGenTextures(1, &color);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, color);
        // Storage made this way is fixed in size, so another size needs a new texture.
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, size.x, size.y);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        // Without the clamp, samples beside the border would mix in pixels from the opposite side.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
        glGenRenderbuffers(1, &depth);
        glBindRenderbuffer(GL_RENDERBUFFER, depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
            throw InvalidOperationError("This computer can't draw a picture of that size.");
    }
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glViewport(0, 0, size.x, size.y);
}

void SmoothTarget::Finish(GLuint to, glm::ivec4 viewport, bool covers, glm::vec4 vignette)
{
    glBindFramebuffer(GL_FRAMEBUFFER, to);
    glViewport(viewport.x, viewport.y, viewport.z, viewport.w);
    glDisable(GL_DEPTH_TEST);
    covers ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, color);
    smoothing.Use();
    smoothing.Set("picture", 0);
    // The step from one pixel to the next in texture coordinates: 1/800 across for a picture 800
    // wide.
    smoothing.Set("pixel", 1.0f / glm::vec2(size));
    smoothing.Set("vignette", vignette);
    glBindVertexArray(empty);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}
