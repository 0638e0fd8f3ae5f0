/*
 * Makes OpenGL objects and wraps their names in handles that delete them. The makers of vertex
 * arrays, buffers and textures leave the new object bound, and DescribeVertices relies on that: it
 * works on the vertex array and array buffer bound at the time. MakeProgram compiles both shaders
 * through Compile and throws with the log if compiling or linking fails.
 */
#include "engine/drawing/Gl.h"

#include <stdexcept>

namespace vorlan::gl {

static GLuint Compile(GLenum kind, const std::string& defines, const char* text) {
    const char* version = epoxy_is_desktop_gl() ? "#version 330 core\n"
                                                : "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    // The version has to stand before everything else in a shader, so the defines are put in after
    // it and can't simply lead the text.
    const char* parts[] = {version, defines.c_str(), text};
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (isGood) return shader;
    char log[4096] = "";
    glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
    // No handle owns the shader yet, so it has to be deleted by hand before throwing.
    glDeleteShader(shader);
    throw std::runtime_error(std::string("a shader doesn't compile: ") + log);
}

Program MakeProgram(const std::string& defines, const char* vertexText, const char* fragmentText) {
    // Owned from the start, so that a throw from Compile or from below deletes it.
    Program program(glCreateProgram());
    for (auto [kind, text] : {std::pair(GL_VERTEX_SHADER, vertexText), std::pair(GL_FRAGMENT_SHADER, fragmentText)}) {
        GLuint shader = Compile(GLenum(kind), defines, text);
        glAttachShader(program, shader);
        // This only marks the shader: OpenGL keeps it as long as it is attached, and it goes with
        // the program.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint isGood = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isGood);
    if (isGood) return program;
    char log[4096] = "";
    glGetProgramInfoLog(program, sizeof(log), nullptr, log);
    throw std::runtime_error(std::string("shaders don't fit together: ") + log);
}

VertexArray MakeVertexArray() {
    GLuint id = 0;
    glGenVertexArrays(1, &id);
    glBindVertexArray(id);
    return VertexArray(id);
}

Buffer MakeBuffer(GLenum target, size_t bytes, const void* data, GLenum usage) {
    GLuint id = 0;
    glGenBuffers(1, &id);
    glBindBuffer(target, id);
    glBufferData(target, GLsizeiptr(bytes), data, usage);
    return Buffer(id);
}

void DescribeVertices(std::initializer_list<Attribute> attributes) {
    for (const Attribute& each : attributes) {
        glEnableVertexAttribArray(each.place);
        auto* offset = reinterpret_cast<const void*>(each.offset);
        auto stride = GLsizei(each.stride);
        // Whole numbers reach the shader as integers. The other call turns them into floats, and
        // with Normalised a byte of 255 becomes 1.
        if (each.kind == Attribute::Whole) {
            glVertexAttribIPointer(each.place, each.numbers, each.type, stride, offset);
        } else {
            glVertexAttribPointer(
                each.place, each.numbers, each.type, each.kind == Attribute::Normalised, stride, offset);
        }
        // 0 moves on with each vertex, 1 with each instance.
        glVertexAttribDivisor(each.place, each.divisor);
    }
}

TextureName MakeTexture(int width, int height, GLenum format, const void* pixels, bool hasMips) {
    GLuint id = 0;
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    // Rows are packed without gaps. At the default alignment of 4, a GL_RED picture 5 wide would
    // be read as 8 bytes a row instead of 5.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    const GLint storedAs = format == GL_RED ? GL_R8 : GL_RGBA8;
    // Null pixels reserve the storage and leave its content undefined, which is enough for a
    // texture to be drawn into.
    glTexImage2D(GL_TEXTURE_2D, 0, storedAs, width, height, 0, format, GL_UNSIGNED_BYTE, pixels);
    if (hasMips) glGenerateMipmap(GL_TEXTURE_2D);
    // A filter that uses mips would make a texture without them incomplete, and it couldn't be
    // sampled.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMips ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return TextureName(id);
}

}  // namespace vorlan::gl
