#pragma once
#include "Platform/Graphics/Mesh.h"
#include "Platform/Images/Image.h"
#include "Platform/Scene/Animator.h"

namespace qd {

// The content of a glTF binary file: shapes in a tree of nodes, with materials, bones and animations. It is converted
// to the client's coordinates: left-handed, front faces clockwise, texture coordinates from the bottom left.
struct Model : ZelObject {
    static constexpr int NONE = -1;  // an index that refers to nothing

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
        std::string Shader = {};  // named by "Shader" in the file's "extras"; empty for the default shader
        // The path of a material that several models share, named by "Material" in the file's "extras". If it is set,
        // the other fields aren't used.
        std::string File = {};
    };
    struct Node {
        std::string Name;
        int Parent = NONE;  // an index in `Nodes`, smaller than this node's own index; `NONE` for a root
        Vector3 Position = {};
        Quaternion Rotation{1, 0, 0, 0};
        Vector3 Scale{1, 1, 1};
        int Shape = NONE;
        int Skin = NONE;
    };
    struct Skin {
        std::vector<int> Bones;          // indices in `Nodes`; each vertex names the bone that moves it
        std::vector<Matrix4> BindPoses;  // for each bone, the matrix from the shape's coordinates to the bone's
    };
    struct Track {  // one value of a node, such as its position, over time
        enum class Kind { POSITION, ROTATION, SCALE } Moves = Kind::POSITION;
        enum class Blend { STEP, LINEAR, CUBIC } Between = Blend::LINEAR;
        int Node = NONE;
        std::vector<float> Times;  // sorted
        // One value for each time. In a smooth ("cubic") track there are three: the tangent before, the value, and the
        // tangent after.
        std::vector<Vector4> Values;
        Vector4 At(float time) const;  // for a rotation, the result is its quaternion x, y, z, w
    };
    // The fields `Loops`, `Then` and `Events` of the base class come from the "extras" of the animation in the file.
    struct Clip : AnimationClip {
        std::vector<Track> Tracks;
    };

    // Returns null if the file is broken, and the reason in `problem`. Any thread can call this.
    static Ref<Model> Read(std::string_view file, std::string* problem = nullptr);
    static Ref<Model> Placeholder();  // returns a bright box, which is shown if a model can't be read

    std::vector<Shape> Shapes;
    std::vector<Material> Materials;
    std::vector<Image> Images;
    std::vector<Node> Nodes;
    std::vector<Skin> Skins;
    std::vector<Clip> Clips;
};

}  // namespace qd
