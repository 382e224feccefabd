// The table of all shaders. A new one is a row in the .cpp. What materials give them begins with "_" and is a float,
// vec4, mat4 or texture.
#pragma once
#include "Platform/Graphics/Gl.h"
#include "Platform/Math/Vector.h"
#include <span>

namespace qd {

struct ShaderSource {
    struct Switch {
        const char* Keyword;             // the shader gets a #define of this name
        const char* Property = nullptr;  // if set: only where there is a value for this
        bool IsAlwaysOn = false;
    };
    struct Default {
        const char* Property;
        Vector4 Value;
    };
    struct Tag {
        const char* Name;
        const char* Value;
    };
    const char* Name;
    const char* Vertex;
    const char* Fragment;
    RenderState State = {};  // used where the material says nothing
    std::vector<Switch> Switches = {};
    std::vector<Default> Defaults = {};
    std::vector<Tag> Tags = {};
};

std::span<const ShaderSource> ShaderSources();

// What all of them begin with: the channels of a vertex, and what cameras and renderers supply. The switch "MULTIPLIED"
// is set while "_MainTex" was drawn by cameras: its colours are multiplied by their opacity, and `Faded` then keeps
// them so. "ADDED" is set where the material adds light, "COMPARED" where the larger value of each colour stays.
extern const char* const VERTEX_PREFIX;
extern const char* const FRAGMENT_PREFIX;

}  // namespace qd
