/*
 * Holds the framebuffers a scene is drawn into and hands the result over as a texture. With
 * several samples, drawing goes to renderbuffers in one framebuffer, and TakePicture resolves them
 * into the texture of the other; without, the texture is drawn into directly. Begin comes first,
 * then the drawing, then TakePicture.
 */
#include "engine/drawing/DrawingTarget.h"

#include <stdexcept>

namespace vorlan {

gl::Framebuffer MakeFramebuffer() {
    GLuint name = 0;
    glGenFramebuffers(1, &name);
    glBindFramebuffer(GL_FRAMEBUFFER, name);
    return gl::Framebuffer(name);
}

// To the bound framebuffer.
static gl::Renderbuffer Attach(GLenum place, GLenum format, glm::ivec2 size, int samples) {
    GLuint name = 0;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    // With 0 samples this is ordinary storage, so depth can be made the same way in both cases.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, name);
    return gl::Renderbuffer(name);
}

DrawingTarget::DrawingTarget(glm::ivec2 size, int samples) : size(size), samples(samples) {
    picture = gl::MakeTexture(size.x, size.y, GL_RGBA, nullptr, false);
    seen = MakeFramebuffer();
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture, 0);
    if (samples > 0) {
        drawn = MakeFramebuffer();
        colour = Attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, size, samples);
    }
    // Goes to the framebuffer bound last, which is `drawn` with several samples and `seen`
    // without: the one that Begin binds. The check below looks at the same one.
    depth = Attach(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, size, samples);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("the graphics card can't draw into a texture");
}

void DrawingTarget::Begin() const {
    glBindFramebuffer(GL_FRAMEBUFFER, samples > 0 ? drawn : seen);
    glViewport(0, 0, size.x, size.y);
}

GLuint DrawingTarget::TakePicture() const {
    if (samples > 0) {
        // Moves the drawing side alone. The blit reads from whatever is still bound for reading,
        // so `drawn` must have stayed bound there since Begin.
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, seen);
        glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    return picture;
}

}  // namespace vorlan
