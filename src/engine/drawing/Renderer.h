#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/CanvasDrawing.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/drawing/Particles.h"

#include <map>
#include <unordered_map>
#include <vector>

namespace vorlan {

class Engine;

// Draws every frame of an engine into the current window: all cameras in their order, canvases on top.
class Renderer {
public:
    explicit Renderer(Engine& engine);  // needs an OpenGL context
    ~Renderer();

private:
    struct Mesh {  // a model on the graphics card
        Ref<Model> model;
        gl::VertexArray vertexArray;
        gl::Buffer vertices, indices;
    };
    struct Target {  // colour, depth and stencil to draw into
        int width = 0, height = 0;
        gl::TextureName colour, depth;
        gl::Framebuffer framebuffer;
    };
    struct Figure {  // a model in the current picture
        const ModelRenderer* renderer;
        const Mesh* mesh;
        bool isMirrored;
        bool isFading;
    };

    void Draw();
    void DrawCamera(const Camera& camera, const SceneLight& light);
    void SetFrame(const Camera& camera, const SceneLight& light);
    void CollectFigures(const Camera& camera);
    void DrawSky(const Camera& camera, const SceneLight& light);
    void DrawScenery();
    void DrawFigures();
    void DrawPass(const gl::Program& program, bool isShadow, uint32_t Model::* count);
    void DrawEffects(const Camera& camera);
    void Finish(const Camera& camera, const SceneLight& light);

    const Mesh& MeshOf(const Model& model);
    static Target MakeTarget(int width, int height);

    Engine& engine;
    Subscription eachFrame;
    gl::Program scenery, figure, outline, shadow, sky, finish, finishCutout;
    gl::Program effects[size_t(EffectShape::Count)];
    gl::VertexArray nothing, effectVertexArray;
    gl::Buffer frameBlock, bodyBlocks, effectBuffer;
    std::map<std::pair<int, int>, Target> targets;                // by size
    std::unordered_map<const Texture*, gl::Framebuffer> outputs;  // of render textures
    std::unordered_map<const Model*, Mesh> meshes;
    std::vector<Figure> figures, sceneryFigures;
    std::vector<EffectSprite> sprites;
    CanvasPictures canvases;
    CanvasDrawing canvasDrawing;
    TextureStore textures;
    int height = 720;  // of the picture being drawn
};

}  // namespace vorlan
