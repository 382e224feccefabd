// The table of all shaders. To add one, add a row to the source file. Values that materials set have names with "_" at
// the beginning, and are a float, vec4, mat4 or texture.
#pragma once
#include "Platform/Graphics/Gl.h"
#include "Platform/Math/Vector.h"
#include <span>

namespace qd {

struct ShaderSource {
    struct Switch {
        const char* Keyword;             // the shader gets a #define of this name
        const char* Property = nullptr;  // if set: the switch is only on if this value is set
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
    RenderState State = {};  // used if the material doesn't set it
    std::vector<Switch> Switches = {};
    std::vector<Default> Defaults = {};
    std::vector<Tag> Tags = {};
};

std::span<const ShaderSource> ShaderSources();

// The beginning of all shaders: the parts of a vertex, and the values from cameras and renderers. "MULTIPLIED" is
// defined if cameras have drawn "_MainTex": its colours are multiplied by its opacity, and `Faded` keeps them so.
// "ADDED" is defined if the material adds light, "COMPARED" if it keeps the larger value of each colour.
extern const char* const VERTEX_PREFIX;
extern const char* const FRAGMENT_PREFIX;

}  // namespace qd
