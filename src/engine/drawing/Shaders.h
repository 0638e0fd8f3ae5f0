/*
 * Holds the GLSL sources for bodies, sky, effects and the last pass, to be compiled behind a set
 * of defines and the shared Blocks. SolidVertex places a body and works out its light for each
 * vertex, and SolidFragment cuts that into hard steps; OUTLINE and SHADOW make the same pair draw
 * lines or shadows instead. FullVertex feeds the sky and the last pass, EffectVertex the shapes of
 * the effects. The defines decide which values one stage hands to the next, so both stages of a
 * program need the same ones.
 */
#pragma once

// Colours are worked on as seen on screen. Here z points at the viewer, as OpenGL has it.
namespace vorlan::shaders {

// The std140 layout fixes where each number lies, so code outside can fill the blocks as plain
// bytes; whoever changes Frame must change FrameBlock in SceneFrame.cpp with it. A mat3x4 takes 48
// bytes, so the joints need 1920 where full matrices would need 2560. Because each holds rows,
// SolidVertex writes the vector on the left of the product; the other way round wouldn't compile.
// A vertex may name joints 0 to 39 and slots 0 to 15. Four slots share one wind vector: slot 6
// reads wind[1].z.
inline constexpr const char* Blocks = R"(
layout(std140) uniform Frame {
    mat4 toClip;
    vec4 eye;             // w: width of the outline in pixels over the height of the screen
    vec4 keyDirection;
    vec4 keyColour;       // a: strength of cast shadows
    vec4 shade, bounce;   // multiply unlit colours; light from below
    vec4 rimDirection, rimColour;
    vec4 haze;            // a: how soon things behind the fighting plane fade
    vec4 clock;           // x: seconds, from 0 to 100 again and again; y: lightning
};
layout(std140) uniform Body {
    mat3x4 joints[40];    // three rows each: fewer numbers to fetch for every vertex
    vec4 palette[16];
    vec4 flash;           // a: how far it covers the body
    vec4 ground;          // height, left, right, depth of what the shadow falls on
    vec4 fade;            // x: opacity; y, z: factor and summand of its depth, to tell what it hides; w: depth of its border
    vec4 wind[4];         // how far it moves each of the palette's slots; of a figure, x: where it is CUT
    vec4 border;          // colour of a second line round all of it; of scenery, the height and depth of a clearing
};
)";

// FIGURE: bends and has light from behind; otherwise scenery, which fades into the haze and may have a CLEARING.
// CUT: not seen below a height. OUTLINE: pushed out along the hull. BORDER: further out, flat behind all of the figure. SHADOW: flattened onto the
// ground. Angles to the light are taken per vertex and stepped per pixel: hard painted edges at the price of plain shading.
inline constexpr const char* SolidVertex = R"(
layout(location=0) in vec3 position;
layout(location=1) in vec3 normal;
layout(location=2) in vec3 hull;
layout(location=3) in uvec4 joint;   // two joints, the share of the second, the palette's slot
layout(location=4) in vec4 baked;    // openness, brightness
#ifdef OUTLINE
flat out vec3 ink;
#elif defined(SHADOW)
out vec2 fallsOn;
#else
out vec4 angles;  // to the light, the eye, the light from behind, and how far up the reflection looks
out vec4 bright;  // a: metal
out vec4 dark;    // a: light from behind
#endif
#ifdef CLEARING
out vec2 above;   // height and depth
#endif
#ifdef CUT
out float height;
#endif
vec2 swing(vec2 x) {  // from -1 to 1 and back, like a sine
    x = abs(fract(x) - .5) * 4. - 1.;
    return x * (1.5 - .5 * x * x);
}
void main() {
#ifdef FIGURE
    float share = float(joint.z) / 255.;
    mat3x4 place = joints[joint.x] * (1. - share) + joints[joint.y] * share;
#else
    mat3x4 place = joints[0];
#endif
    vec3 at = vec4(position, 1) * place;
    vec4 paint = palette[joint.w];
#ifndef FIGURE
    float gust = wind[joint.w >> 2u][joint.w & 3u];
    at.xy += gust * swing(clock.x * vec2(.37, .29) + dot(at, vec3(.21, .13, .3)));
#endif
#ifdef CLEARING
    above = at.yz;
#endif
#ifdef CUT
    height = at.y;
#endif
#ifdef SHADOW
    at -= keyDirection.xyz * ((at.y - ground.x) / keyDirection.y);
    at.y = ground.x + .012;
    fallsOn = at.xz;
#elif defined(OUTLINE)
    vec3 away = vec4(hull, 0) * place;
    away *= min(length(hull) / max(length(away), 1e-4), 1.);  // what grows keeps its fine line
    float width = eye.w * (toClip * vec4(at, 1)).w;
#ifdef BORDER
    at += away * (width * 2.6);
    ink = border.rgb;
#else
    at += away * width;
    ink = paint.rgb * .22 + vec3(.05, .025, .09);
#endif
#else
    vec3 n = normalize(vec4(normal, 0) * place), toEye = normalize(eye.xyz - at);
    vec3 albedo = paint.rgb * (baked.y * 2.);
    float open = baked.x, facing = dot(n, toEye);
    angles = vec4(dot(n, keyDirection.xyz) + (open - .8) * .8, facing, dot(n, rimDirection.xyz), (2. * facing * n - toEye).y);
    float crease = .58 + .42 * smoothstep(.15, .85, open);
    bright = vec4(albedo * keyColour.rgb * crease, paint.a);
    dark = vec4(albedo * (shade.rgb + bounce.rgb * max(.25 - n.y * .75, 0.)) * crease, rimColour.a * (.35 + .65 * open));
    if (paint.a > 1.5) {  // glowing
        bright = vec4(albedo * (1.05 + .25 * facing), 0);
#ifndef FIGURE
        bright.rgb *= 1. + .06 * (swing(clock.xx * vec2(.9, 2.3) + at.x * .7)).x * swing(clock.xx * 1.7 + at.x).y;
#endif
        dark.rgb = bright.rgb;
    }
#ifdef FIGURE
    float edge = 1. - facing, cover = min(flash.a * (1. + 12. * edge * edge * edge), 1.);  // thick at his edges
    bright = mix(bright, vec4(flash.rgb, 0), cover);
    dark = mix(dark, vec4(flash.rgb, 0), cover);
#else
    float away = clamp((-at.z - 1.6) * haze.a, 0., .82) * (paint.a > 1.5 ? .25 : 1.);
    bright = mix(bright, vec4(haze.rgb, 0), away);
    dark.rgb = mix(dark.rgb, haze.rgb, away);
#endif
#endif
    gl_Position = toClip * vec4(at, 1);
#if defined(FIGURE) && !defined(SHADOW)
    float nearness = at.z * fade.y + fade.z + 1.6;  // whoever jumps through a platform is seen in front of it
#ifdef BORDER
    nearness = fade.w + 1.6;
#elif defined(OUTLINE)
    // So far behind its part, the front of the hull shows round it and never on it. Where another part is close behind,
    // the line ends whole; the back of the hull would crumble there.
    nearness -= 7. * eye.w * gl_Position.w * fade.y;
#endif
    vec4 before = toClip * vec4(at.xy, nearness, 1);
    gl_Position.z = before.z * gl_Position.w / before.w;
#endif
})";

// SolidVertex hands over finished colours for light and shade, and the ramps choose between them
// for each pixel: lit is 0 up to an angle of -0.02, a half at 0.05 and 1 from 0.12 on. A ramp may
// also run downwards, as for the lower band on metal, where -0.2 lies halfway between -0.10 and
// -0.30. Glowing paint comes with equal colours for both and no metal, so the large step vanishes
// on it. Without CUT, CUT_OFF is empty, so every main can name it. Shadows end at the ground's
// sides and depth instead of hanging in the air.
inline constexpr const char* SolidFragment = R"(
out vec4 result;
#ifdef CUT
in float height;
#define CUT_OFF if (height < wind[0].x) discard;
#else
#define CUT_OFF
#endif
#ifdef OUTLINE
flat in vec3 ink;
void main() {
    CUT_OFF
    result = vec4(ink, fade.x);
}
#elif defined(SHADOW)
in vec2 fallsOn;
void main() {
    CUT_OFF
    if (fallsOn.x < ground.y || fallsOn.x > ground.z || abs(fallsOn.y) > ground.w) discard;
    result = vec4(shade.rgb * .35, keyColour.a * fade.x);
}
#else
in vec4 angles, bright, dark;
#ifdef CLEARING
in vec2 above;
#endif
float ramp(float from, float to, float x) { return clamp((x - from) / (to - from), 0., 1.); }
void main() {
#ifdef CLEARING
    if (above.x > border.x && abs(above.y) < border.y) discard;
#endif
    CUT_OFF
    float lit = ramp(-.02, .12, angles.x);  // one soft step between light and shade, a smaller one towards the light
    vec3 colour = mix(dark.rgb, bright.rgb, lit) + bright.rgb * (.13 * ramp(.62, .74, angles.x));
    float sky = ramp(.52, .60, angles.w) * .26 - ramp(-.10, -.30, angles.w) * .20;  // metal: two hard bands of it
    colour += (bright.rgb * .6 + .25) * (bright.a * sky);
#ifdef FIGURE
    colour += rimColour.rgb * (dark.a * ramp(.52, .70, 1. - angles.y) * ramp(-.05, .40, angles.z));
#endif
    result = vec4(colour, fade.x);
}
#endif
)";

// One triangle over everything, at the far end of the depth.
inline constexpr const char* FullVertex = R"(
out vec2 place;
void main() {
    place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
    gl_Position = vec4(place * 2. - 1., 1, 1);
})";

// Over the picture, place runs from 0 to 1, so a window of 0.25, 0, 0.5, 1 shows the middle half
// of the painting. Its first row is the top one, hence the turned y. Without SMOOTH one whole
// pixel is fetched: in a painting 1024 wide, x = 1 would give column 1024, which is held at 1023.
// Nothing holds the lower end, so the window must not begin below 0. Lightning adds a bluish light
// that starts at a fifth of the picture's height and is full from nine tenths up.
inline constexpr const char* SkyFragment = R"(
in vec2 place;
out vec4 result;
uniform sampler2D painting;
uniform vec4 window;  // the part of it in view
void main() {
    vec2 at = window.xy + place * window.zw;
#ifdef SMOOTH
    vec3 colour = texture(painting, vec2(at.x, 1. - at.y)).rgb;
#else
    ivec2 size = textureSize(painting, 0);
    vec3 colour = texelFetch(painting, min(ivec2(vec2(at.x, 1. - at.y) * vec2(size)), size - 1), 0).rgb;
#endif
    result = vec4(colour + clock.y * vec3(.22, .24, .34) * smoothstep(.2, .9, place.y), 1);
})";

// The last pass smooths jagged edges by blurring along them, never across, then grades. Whole pixels only: filtered
// look-ups cost six times as much without a graphics card. SMOOTH pictures come without such edges. With CUTOUT the
// picture keeps its transparent ground.
inline constexpr const char* FinishFragment = R"(
in vec2 place;
out vec4 result;
uniform sampler2D picture;
uniform vec4 grade;  // warmth, contrast, vignette, saturation
uniform float scale;  // of the picture beside the screen
#ifdef CUTOUT
#define PIXEL vec4
#define COLOURS rgba
#define TONE(pixel) (pixel.g + pixel.a)  // dark lines end on a ground that is black, too
#else
#define PIXEL vec3
#define COLOURS rgb
#define TONE(pixel) pixel.g
#endif
PIXEL at(ivec2 i) { return texelFetch(picture, i, 0).COLOURS; }
void main() {
    const vec3 light = vec3(.3, .59, .11);
    ivec2 size = textureSize(picture, 0), i = ivec2(gl_FragCoord.xy * scale);
#ifdef CUTOUT
    i.y = size.y - 1 - i.y;  // textures have their first row on top
#endif
#ifdef SMOOTH
    PIXEL c = at(i);
#else
    i = clamp(i, ivec2(3), size - 4);  // no look-up leaves the picture
    PIXEL c = scale < 1. ? texture(picture, gl_FragCoord.xy * scale / vec2(size)).COLOURS : at(i);
    // green alone tells edges as well as brightness does, at a third of the price
    vec4 around = vec4(
        TONE(at(i + ivec2(0, 1))), TONE(at(i - ivec2(0, 1))), TONE(at(i + ivec2(1, 0))), TONE(at(i - ivec2(1, 0))));
    vec4 steps = abs(around - TONE(c));
    vec2 along = vec2(around.x - around.y, around.w - around.z);
    along /= max(max(abs(along.x), abs(along.y)), .02);
    ivec2 near = ivec2(floor(along + .5)), far = ivec2(floor(along * 3. + .5));
    PIXEL soft = (c * 2. + (at(i + near) + at(i - near)) * 1.5 + at(i + far) + at(i - far)) / 7.;
    c = mix(c, soft, clamp((max(max(steps.x, steps.y), max(steps.z, steps.w)) - .05) * 8., 0., 1.));
#endif
    vec3 colour = c.rgb;
#ifdef CUTOUT
    colour /= max(c.a, .01);
#endif
    colour = mix(vec3(dot(colour, light)), colour, grade.w);
    colour = mix(colour, colour * colour * (3. - 2. * colour), grade.y) + vec3(.5, .1, -.5) * grade.x * .1;
#ifdef CUTOUT
    result = vec4(colour, c.a);
#else
    vec2 q = place - .5;
    result = vec4(colour * (1. - grade.z * dot(q, q)), 1);
#endif
})";

// Compiled once for each shape, so that a shape pays for itself alone.
inline constexpr const char* EffectVertex = R"(
layout(location=0) in vec4 at;      // position, angle
layout(location=1) in vec4 form;    // half size, shape, age
layout(location=2) in vec4 tint;
out vec2 q;
flat out float age;
flat out vec4 colour;
void main() {
    q = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
    age = form.w;
    colour = tint;
    vec2 d = q * form.xy;
    float c = cos(at.w), s = sin(at.w);
    vec3 corner = at.xyz + vec3(c * d.x - s * d.y, s * d.x + c * d.y, 0);
    gl_Position = toClip * vec4(corner, 1);
    if (at.z > .05) {  // figures are drawn before their place, so what belongs before them has to be, too
        vec4 before = toClip * vec4(corner + vec3(0, 0, 1.6), 1);
        gl_Position.z = before.z * gl_Position.w / before.w;
    }
})";

// SHAPE is fixed when compiling, and any number from 10 on gives the leaf. Over the sprite q runs
// from -1 to 1, so a shape has to fade out within that or its edge is cut straight. The colour
// leaves multiplied by its opacity, while added lowers only the alpha: a glow has alpha 0 and
// hides nothing, a solid ring has 0.7 and lets 30 percent of the ground through when blended
// accordingly. The same input gives the same hash, so a beam's torn edge keeps its pattern,
// whereas lightning mixes in its age and changes as it grows older.
inline constexpr const char* EffectFragment = R"(
in vec2 q;
flat in float age;
flat in vec4 colour;
out vec4 result;
float hash(float n) { return fract(sin(n * 91.7) * 4375.5); }
void main() {
    float r = length(q), a = 0.;
    float heart = 0.;  // share of white
    float added = 0.;  // share of light that is added, not blended
    vec3 c = colour.rgb;
#if SHAPE == 0  // flare: a glow that pale clouds don't swallow
    a = smoothstep(1., .5, r);
#elif SHAPE == 1  // glow
    float g = max(1. - r * r, 0.);
    a = g * g * g;
    added = 1.;
#elif SHAPE == 2  // beam: torn edges, white heart, fades at its far end
    float n = floor(q.x * 9. + 40.), f = fract(q.x * 9. + 40.), w = mix(hash(n), hash(n + 1.), f) * .3 + .62;
    w *= (1. - age) * smoothstep(1., .1, q.x) + .02;
    a = smoothstep(0., .06, w - abs(q.y));
    heart = smoothstep(0., .08, w * .45 - abs(q.y));
    c *= mix(vec3(.6, .5, .7), vec3(1.), smoothstep(0., .05, w * .82 - abs(q.y)));
#elif SHAPE == 3  // ring: thins out
    float w = .20 * (1. - age) + .015, e = abs(r - .78);
    float soft = min(.02, 3. * length(fwidth(q)));  // as sharp on the largest as on a small one
    a = smoothstep(0., soft, w * (1. - .4 * age) - e);
    heart = smoothstep(0., 1.5 * soft, w * .45 - e);
    added = .3;
#elif SHAPE == 4  // puff: a ball of two tones that shrinks and is eaten from below
    float size = .96 - .35 * age, bite = length(q - vec2(.50, -.70)) - age * 1.05;
    a = smoothstep(0., .05, min(size - r, bite));
    c *= mix(.74, 1.05, smoothstep(-.04, .04, size * .68 - length(q - vec2(-.20, .24))));
#elif SHAPE == 5  // slash: a crescent, thick at its head (angle 0), thin where the swing began
    float t = 1. - mod(atan(q.y, q.x) + 6.28318, 6.28318) / 2.7, inner = 1. - .40 * t * (1. - .5 * age);
    a = step(age * .8, t) * smoothstep(0., .03, .985 - r) * smoothstep(0., .03, r - inner);
    heart = smoothstep(.0, .05, r - mix(inner, 1., .45)) * smoothstep(.25, .6, t);
    c *= mix(vec3(.85, .5, .45), vec3(1.), smoothstep(0., .03, r - inner - .035));
#elif SHAPE == 6  // star: nine uneven spikes, white heart, darker rim
    float t = atan(q.y, q.x) * 1.432394 + 4.5, n = floor(t), f = abs(fract(t) - .5) * 2.;
    float reach = mix(.43, .70 + .30 * hash(n + 3.), pow(1. - f, 1.35)) * (1. - .2 * age);
    float soft = min(.035, 3. * length(fwidth(q)));  // as sharp on the largest as on a small one
    a = smoothstep(0., soft, reach - r);
    heart = smoothstep(0., 1.4 * soft, reach * .60 - r);
    c = mix(c * .22 + vec3(.05, .025, .09), c, smoothstep(0., soft, reach * .90 - r));  // inked like fighters
#elif SHAPE == 7  // streak: sharp at both ends, thickest near its head
    float w = q.x > .55 ? (1. - q.x) / .45 : pow((q.x + 1.) / 1.55, 1.4);
    a = smoothstep(0., .12, w - abs(q.y));
    heart = smoothstep(0., .25, w * .55 - abs(q.y));
    added = .25;
#elif SHAPE == 8  // lightning: a jagged line
    float n = floor(q.x * 7. + 30.), f = fract(q.x * 7. + 30.);
    float y = (mix(hash(n + age), hash(n + 1. + age), f) - .5) * 1.1, e = abs(q.y - y) / (1. - .6 * abs(q.x));
    a = smoothstep(.20, .14, e);
    heart = smoothstep(.12, .08, e);
    added = .4;
#elif SHAPE == 9  // bubble: clear middle, bright rim, one reflection
    float rim = smoothstep(.62, .97, r), inside = smoothstep(0., .02, .985 - r);
    float shine = smoothstep(.02, 0., abs(length(q - vec2(.05, -.05)) - .80) - .035);
    shine *= smoothstep(.25, .35, dot(normalize(q), vec2(-.6, .8)) - .5);
    a = inside * (.21 + .05 * q.y + .62 * rim * rim);
    heart = max(shine, smoothstep(.925, .945, r) * .75);
    a = max(a, inside * heart);
    added = .35;
#else  // leaf
    a = smoothstep(0., .2, 1. - abs(q.x) - q.y * q.y);
    c *= q.y > 0. ? 1. : .82;
#endif
    a *= colour.a;
    result = vec4(mix(c, vec3(1.), heart) * a, a * (1. - added));
})";

}  // namespace vorlan::shaders
