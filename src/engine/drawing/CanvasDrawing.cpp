/*
 * Draws painted canvases as batches of triangles out of buffers that are kept for each picture.
 * Draw sets blending and both programs' matrices, lets Upload bind the picture's vertex array and
 * refill its buffers if its look has changed, then goes through the batches in their order,
 * choosing program, greyness and texture for each. The target framebuffer has to be bound
 * beforehand.
 */
#include "engine/drawing/CanvasDrawing.h"

#include <cstddef>

namespace vorlan {

static const char* const VertexShader = R"(
layout(location=0) in vec3 position; layout(location=1) in vec2 uv; layout(location=2) in vec4 colour;
uniform mat4 toClip; out vec2 place; out vec4 tint;
void main() { place = uv; tint = colour; gl_Position = toClip * vec4(position, 1); })";

// For exact batches a place at 10.5 texels becomes 10.75 and fetches texel 10, and one that
// rounding has left at 9.99 becomes 10.24 and fetches the same. The grey weights sum to .88, so
// fully greyed white comes out a little darker.
static const char* const FragmentShader = R"(
in vec2 place; in vec4 tint; uniform sampler2D picture; uniform float greyness; out vec4 result;
vec4 Greyed(vec4 colour) { return vec4(mix(colour.rgb, vec3(dot(colour.rgb, vec3(.24, .5, .14))), greyness), colour.a); }
#ifdef EXACT  // a quarter of a pixel keeps clear of the borders, also on a screen with odd sides
void main() { result = Greyed(tint * texelFetch(picture, ivec2(place * vec2(textureSize(picture, 0)) + .25), 0)); }
#else
void main() { result = Greyed(tint * texture(picture, place)); }
#endif
)";

CanvasDrawing::CanvasDrawing() {
    for (int i = 0; i < 2; ++i) {
        programs[i] = gl::MakeProgram(i ? "#define EXACT\n" : "", VertexShader, FragmentShader);
        toClipPlaces[i] = glGetUniformLocation(programs[i], "toClip");
        greynessPlaces[i] = glGetUniformLocation(programs[i], "greyness");
    }
}

CanvasDrawing::Buffers::Buffers() {
    using Vertex = CanvasPicture::Vertex;
    // Has to be bound before the rest: it remembers the index buffer and the attributes that are
    // set while it is bound.
    vertexArray = gl::MakeVertexArray();
    vertices = gl::MakeBuffer(GL_ARRAY_BUFFER, 0, nullptr, GL_STREAM_DRAW);
    indices = gl::MakeBuffer(GL_ELEMENT_ARRAY_BUFFER, 0, nullptr, GL_STREAM_DRAW);
    gl::DescribeVertices({{0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position)},
        {1, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, uv)},
        {2, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, colour), gl::Attribute::Normalised}});
}

void CanvasDrawing::Upload(const CanvasPicture& picture) {
    // The first time a picture is seen this makes its buffers, empty and with look 0.
    Buffers& buffers = uploaded[&picture];
    // Comes before the early return, because Draw needs this vertex array bound even when nothing
    // is uploaded.
    glBindVertexArray(buffers.vertexArray);
    if (buffers.look == picture.look) return;
    buffers.look = picture.look;
    auto upload = [](GLenum target, GLuint buffer, const auto& list) {
        glBindBuffer(target, buffer);
        glBufferData(target, GLsizeiptr(list.size() * sizeof(list[0])), list.data(), GL_STREAM_DRAW);
    };
    upload(GL_ARRAY_BUFFER, buffers.vertices, picture.vertices);
    upload(GL_ELEMENT_ARRAY_BUFFER, buffers.indices, picture.indices);
}

void CanvasDrawing::Draw(const CanvasPicture& picture, const glm::mat4& toClip, TextureStore& textures) {
    if (picture.batches.empty()) return;
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // Alpha is added up with GL_ONE so that coverage in the target grows properly: half over half
    // gives 0.5 + 0.5 * 0.5 = 0.75, where GL_SRC_ALPHA would give 0.5.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // Uniforms belong to a program, and batches may switch between the two, so both need the
    // matrix.
    for (int i = 0; i < 2; ++i) {
        glUseProgram(programs[i]);
        glUniformMatrix4fv(toClipPlaces[i], 1, GL_FALSE, &toClip[0][0]);
    }
    Upload(picture);
    glActiveTexture(GL_TEXTURE0);
    for (const CanvasPicture::Batch& batch : picture.batches) {
        glUseProgram(programs[batch.isExact]);
        glUniform1f(greynessPlaces[batch.isExact], batch.isGrey);
        textures.Bind(*batch.texture);
        // With an index buffer bound, OpenGL takes this pointer as an offset in bytes: first index
        // 6 becomes 24.
        auto* first = reinterpret_cast<const void*>(size_t(batch.firstIndex) * sizeof(uint32_t));
        glDrawElements(GL_TRIANGLES, GLsizei(batch.indexCount), GL_UNSIGNED_INT, first);
    }
    glDisable(GL_BLEND);
}

}  // namespace vorlan
