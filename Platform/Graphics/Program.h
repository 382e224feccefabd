// A compiled shader. Only source files of this folder include this file.
#pragma once
#include "Platform/Graphics/ShaderSources.h"
#include "Platform/Graphics/ShaderValues.h"

namespace qd {

struct Program {
    struct Uniform {
        Property Name;
        GLint Place;
        GLenum Type;
        Vector4 Default;
    };
    struct Unit {
        Property Name;
        int Index;
        bool IsCube;
        Texture* BoundTexture = nullptr;  // not owned; the material or object that has set the texture keeps it alive
    };

    uint32_t Keywords = 0;
    GlObject Compiled;
    std::vector<Uniform> Uniforms;  // the values that materials set
    std::vector<Unit> Units;
    GLint ViewProjection = -1, World = -1, Bones = -1, LightDirection = -1, LightColor = -1, Eye = -1, Room = -1;

    // `Filled`, `View` and `Depth` tell which values the shader already has, so that these aren't copied again.
    std::array<uint64_t, 3> Filled = {~0ull, ~0ull, ~0ull};
    uint64_t View = 0;
    Vector2 Depth{1, 0};
};

}  // namespace qd
