#pragma once

#include <epoxy/gl.h>

#include <initializer_list>
#include <string>
#include <utility>

// The little of OpenGL that everything drawn is made of. One shader text serves OpenGL 3.3 and GLES 3.0.
namespace vorlan::gl {

// Owns one name of OpenGL.
template <void (*Delete)(GLuint)>
class Handle {
public:
    Handle() = default;
    explicit Handle(GLuint id) : id(id) {}
    Handle(Handle&& other) noexcept : id(std::exchange(other.id, 0)) {}
    Handle& operator=(Handle&& other) noexcept {
        std::swap(id, other.id);
        return *this;
    }
    ~Handle() {
        if (id) Delete(id);
    }
    operator GLuint() const { return id; }

private:
    GLuint id = 0;
};

// Functions with names: a lambda here would give each type internal linkage. Inline, since epoxy's names are macros.
inline void DeleteBuffer(GLuint id) { glDeleteBuffers(1, &id); }
inline void DeleteVertexArray(GLuint id) { glDeleteVertexArrays(1, &id); }
inline void DeleteTexture(GLuint id) { glDeleteTextures(1, &id); }
inline void DeleteFramebuffer(GLuint id) { glDeleteFramebuffers(1, &id); }
inline void DeleteRenderbuffer(GLuint id) { glDeleteRenderbuffers(1, &id); }
inline void DeleteProgram(GLuint id) { glDeleteProgram(id); }

using Buffer = Handle<DeleteBuffer>;
using VertexArray = Handle<DeleteVertexArray>;
using TextureName = Handle<DeleteTexture>;
using Framebuffer = Handle<DeleteFramebuffer>;
using Renderbuffer = Handle<DeleteRenderbuffer>;
using Program = Handle<DeleteProgram>;

// `defines` stands before both texts. Throws with the compiler's words.
Program MakeProgram(const std::string& defines, const char* vertexShader, const char* fragmentShader);
VertexArray MakeVertexArray();  // and binds it
Buffer MakeBuffer(GLenum target, size_t bytes, const void* data, GLenum usage);

struct Attribute {
    GLuint place;
    int numbers;
    GLenum type;
    size_t stride;
    size_t offset;
    enum { Plain, Whole, Normalised } kind = Plain;
    GLuint divisor = 0;
};
void DescribeVertices(std::initializer_list<Attribute> attributes);  // of the bound vertex array and buffer

// `format` is GL_RGBA or GL_RED, with a byte for each part.
TextureName MakeTexture(int width, int height, GLenum format, const void* pixels, bool hasMips);

}  // namespace vorlan::gl
