#pragma once
#include "Platform/Graphics/Mesh.h"
#include "Platform/Images/Image.h"
#include "Platform/Scene/Animator.h"

namespace qd {

// The content of a glTF binary file: shapes in a tree of nodes, with materials, bones and animations. It is plain data
// in the client's own coordinates (left-handed, front faces clockwise, texture coordinates from the bottom left).
struct Model : ZelObject {
    static constexpr int NONE = -1;  // for indices into the lists below

    struct Part {  // triangles with one material
        std::vector<ModelVertex> Vertices;
        std::vector<uint32_t> Triangles;
        int Material = NONE;
    };
    struct Shape {
        std::string Name;
        std::vector<Part> Parts;
    };
    struct Material {
        std::string Name;
        Color Tint = Color::WHITE;
        int MainImage = NONE, BumpImage = NONE, ShineImage = NONE, GlowImage = NONE;
        bool IsTransparent = false;
        bool ShowsBack = false;
        std::string Shader = {};  // from the file's "extras": {"Shader": ...}; usually empty
        // The file of a material that several models share, from "extras": {"Material": ...}. If it is set, the other
        // values are ignored.
        std::string File = {};
    };
    struct Node {
        std::string Name;
        int Parent = NONE;  // the parent's index in `Nodes`, which is always smaller than this node's
        Vector3 Position = {};
        Quaternion Rotation{1, 0, 0, 0};
        Vector3 Scale{1, 1, 1};
        int Shape = NONE;
        int Skin = NONE;
    };
    struct Skin {
        std::vector<int> Bones;          // indices of nodes; each vertex says which of them moves it
        std::vector<Matrix4> BindPoses;  // matrices from the shape's coordinates to the bone's
    };
    struct Track {  // one value of one node over time
        enum class Kind { POSITION, ROTATION, SCALE } Moves = Kind::POSITION;
        enum class Blend { STEP, LINEAR, CUBIC } Between = Blend::LINEAR;
        int Node = NONE;
        std::vector<float> Times;  // in rising order
        // One value for each time. A cubic track has three: the tangent before, the value, and the tangent after.
        std::vector<Vector4> Values;
        Vector4 At(float time) const;  // a rotation is x, y, z, w
    };
    struct Clip : AnimationClip {  // with the file's "extras": {"Loops": true, "Then": ..., "Events": ...}
        std::vector<Track> Tracks;
    };

    // Returns null if the file is broken; `problem` then says where and why. Any thread.
    static Ref<Model> Read(std::string_view file, std::string* problem = nullptr);
    static Ref<Model> StandIn();  // a bright box that replaces a model that can't be read

    std::vector<Shape> Shapes;
    std::vector<Material> Materials;
    std::vector<Image> Images;
    std::vector<Node> Nodes;
    std::vector<Skin> Skins;
    std::vector<Clip> Clips;
};

}  // namespace qd
