#pragma once

#include "engine/drawing/Gl.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/drawing/Particles.h"

#include <span>
#include <unordered_map>
#include <vector>

namespace vorlan {

class Camera;
class Engine;
class SceneLight;

// Draws models: scenery as it is, figures with cast shadows and inked outlines.
class ModelDrawing {
public:
    ModelDrawing();
    void BringToCard(const Model& model) { MeshOf(model); }
    bool Has(const Model& model) const {
        const auto mesh = meshes.find(&model);
        return mesh != meshes.end() && mesh->second.model == &model;
    }

    void BeginFrame(Engine& engine);
    void Collect(Engine& engine, const Camera& camera);  // all that it sees. The others draw that
    void DrawScenery();
    void DrawFigures(const SceneLight& light);
    void AddHalos(std::vector<EffectSprite>& sprites, double time) const;  // of lamps

private:
    struct Mesh {  // a model on the graphics card
        Ref<Model> model;
        gl::VertexArray vertexArray;
        gl::Buffer vertices, indices;
    };
    struct Body {  // a model in the current picture
        const ModelRenderer* renderer;
        const Mesh* mesh;
        size_t number;  // of its block
        bool isMirrored;
        bool isFading;
        float nearness;  // to the viewer, of what fades
        bool hasBorder;
        bool isCut;  // at the height of the ground that it comes out of
    };
    enum class Pass { Shadow, Body, Outline, Border };  // that draws all figures once

    static std::vector<gl::Program> MakeFigurePrograms(const std::string& defines);
    const Mesh& MeshOf(const Model& model);
    void DrawBody(const Body& body, size_t indexCount) const;
    void DrawPass(Pass pass, std::span<const Body> bodies) const;
    void DrawShadows() const;

    gl::Program sceneryProgram, clearedProgram;
    std::vector<gl::Program> figurePrograms;  // one for each pass
    std::vector<gl::Program> cutPrograms;     // the same for who is cut; made for the first one
    gl::Buffer blocks;
    std::unordered_map<const Model*, Mesh> meshes;
    std::vector<Body> scenery, figures;
};

}  // namespace vorlan
