#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/CanvasDrawing.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/drawing/Particles.h"

#include <map>
#include <unordered_map>
#include <vector>

namespace vorlan {

class Camera;
class Engine;
class SceneLight;

// Draws every frame of an engine into the current window: all cameras in their order, canvases on top.
class Renderer {
public:
    explicit Renderer(Engine& engine);  // needs an OpenGL context
    ~Renderer();

    bool isResting = false;  // draws nothing while nobody looks
    int samples = 0;         // of each pixel, for smooth edges; none at first where there is no graphics card

private:
    struct Mesh {  // a model on the graphics card
        Ref<Model> model;
        gl::VertexArray vertexArray;
        gl::Buffer vertices, indices;
    };
    struct Target {  // colour, depth and stencil to draw into, and what is seen of it
        int samples = 0;
        gl::Renderbuffer colour, depth;
        gl::TextureName picture;
        gl::Framebuffer drawn, seen;
        int64_t lastFrame = 0;
    };
    struct Detail {  // what the player's choice of quality leaves
        int samples = 0;
        float scale = 1;  // of a picture's sides
    };
    struct Figure {  // a model in the current picture
        const ModelRenderer* renderer;
        const Mesh* mesh;
        bool isMirrored;
        bool isFading;
    };
    enum class Pass { Shadow, Body, Outline };  // that draws all figures once

    bool BringToScreen();  // what is loaded, for a few milliseconds
    void Draw();
    Detail ChosenDetail() const;
    void DropUnused();
    void DrawCamera(const Camera& camera, const SceneLight& light);
    void SetFrame(const Camera& camera, const SceneLight& light);
    void CollectFigures(const Camera& camera);
    void DrawSky(const Camera& camera, const SceneLight& light);
    void DrawScenery();
    void DrawShadows();
    void DrawFigures(const SceneLight& light);
    void DrawPass(Pass pass);
    void AddHalos();  // of lamps, to the effects
    void DrawEffects(const Camera& camera);
    void Finish(const Camera& camera, const SceneLight& light, GLuint picture);

    const Mesh& MeshOf(const Model& model);
    glm::ivec2 SizeOf(const Camera& camera) const;
    Target MakeTarget(glm::ivec2 size) const;
    Target& TargetOf(const Camera& camera);

    Engine& engine;
    Subscription eachFrame;
    gl::Program scenery, figure, outline, shadow;
    gl::Program sky[2];     // 1: smooth
    gl::Program finish[4];  // 1: already smooth, 2: with a transparent ground
    gl::Program effects[size_t(EffectShape::Count)];
    gl::VertexArray nothing, effectVertexArray;
    gl::Buffer frameBlock, bodyBlocks, effectBuffer;
    std::map<std::pair<int, int>, Target> targets;  // by size
    gl::Framebuffer output;                         // of cameras that draw into a texture
    std::unordered_map<const Model*, Mesh> meshes;
    std::vector<Figure> figures, sceneryFigures;
    std::vector<EffectSprite> sprites;
    CanvasPictures canvases;
    CanvasDrawing canvasDrawing;
    TextureStore textures;
    Detail detail;
};

}  // namespace vorlan
