/*
 * Paints a backdrop on the graphics card and saves it as a JPEG. The caller's GLSL text is set
 * between shared helpers for noise and clouds and a short main, then compiled and drawn once into
 * a texture. The pixels are read back into memory before they go to the image writer. An OpenGL
 * context must be current, and its viewport and framebuffer binding are changed on the way.
 */
#include "programs/art/Sky.h"

#include "engine/drawing/Gl.h"

#include <stb_image_write.h>

#include <stdexcept>
#include <string>
#include <vector>

namespace vorlan::art {

// Three vertices without a buffer make one triangle larger than the picture: ids 0, 1 and 2 give p
// = (0,0), (2,0) and (0,2). Within the picture p runs from 0 to 1 both ways.
static const char* const VertexShader = R"(
out vec2 p;
void main() { p = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.; gl_Position = vec4(p * 2. - 1., 1, 1); })";

// In bank the highest row, j = 4, is painted first and j = 0 last, so lower balls cover the feet
// of those behind.
static const char* const Brushes = R"(
in vec2 p;
out vec4 result;
float hash(vec2 q) { return fract(sin(dot(q, vec2(127.1, 311.7))) * 43758.5453); }
float noise(vec2 q) {
    vec2 i = floor(q), f = fract(q);
    f = f * f * (3. - 2. * f);
    return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + vec2(1, 1)), f.x), f.y);
}
float fbm(vec2 q) {
    float sum = 0., part = .5;
    for (int i = 0; i < 5; ++i) { sum += part * noise(q); q = q * 2.03 + 17.; part *= .5; }
    return sum;
}
// A bank of heaped clouds: rows of balls, each lit in three brush tones, their feet melting into what lies below.
vec3 bank(vec3 c, vec2 p, float seed, float base, float rise, float size, vec2 sun, vec3 dark, vec3 light, float solid) {
    vec2 coarse = vec2(noise(p * 1.6 / size + seed), noise(p * 1.6 / size - seed)) - .5;
    vec2 fine = vec2(noise(p * 4.5 / size + seed), noise(p * 4.5 / size - seed)) - .5;
    vec2 q = p + size * (.34 * coarse + .15 * fine);
    for (int j = 4; j >= 0; --j) for (int i = 0; i < 14; ++i) {
        float h = hash(vec2(i, j) + seed), g = hash(vec2(j, i) * 1.7 + seed);
        float x = (float(i) + .5 + (h - .5) * .9) / 13. * 1.95 - .08;
        float tower = rise * pow(noise(vec2(x * 3.1 + seed * 7.3, seed)), 1.5) * 1.5;
        float y = base + tower * float(j) / 4. + (g - .5) * size * .4, r = size * (1.2 - .17 * float(j)) * (.70 + .55 * h);
        vec2 d = (q - vec2(x, y)) / r;
        float lit = dot(d, normalize(sun - vec2(x, y) + vec2(0., .25))) * .5 + .5;
        float tone = .30 * smoothstep(.34, .40, lit) + .36 * smoothstep(.55, .61, lit) + .34 * smoothstep(.76, .82, lit);
        c = mix(c, mix(dark, light, mix(tone, lit, .30)), smoothstep(1., .96, length(d)) * smoothstep(-.95, .05, d.y) * solid);
    }
    return c;
}
)";

void PaintSky(const char* paint, const std::filesystem::path& file, bool isStruck) {
    constexpr int Width = 1600, Height = 900;
    // The text must define vec3 paint(vec2). Its x is stretched by 1.7778, the ratio of 1600 to
    // 900, so circles stay round.
    gl::Program painter = gl::MakeProgram(isStruck ? "#define STRUCK\n" : "", VertexShader,
        (std::string(Brushes) + paint + "void main() { result = vec4(paint(p * vec2(1.7778, 1.)), 1); }").c_str());
    gl::TextureName picture = gl::MakeTexture(Width, Height, GL_RGBA, nullptr, false);
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture, 0);
    glViewport(0, 0, Width, Height);
    gl::VertexArray nothing = gl::MakeVertexArray();
    glUseProgram(painter);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    std::vector<uint8_t> pixels(size_t(Width) * Height * 3);
    // Rows without padding, to match a buffer of exactly 3 bytes a pixel.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, Width, Height, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
    glDeleteFramebuffers(1, &framebuffer);
    // OpenGL hands over the bottom row first, a JPEG starts at the top. This switch is global in
    // stb and stays on for later writes.
    stbi_flip_vertically_on_write(1);
    if (!stbi_write_jpg(file.c_str(), Width, Height, 3, pixels.data(), 92))
        throw std::runtime_error("can't write " + file.string());
}

}  // namespace vorlan::art
