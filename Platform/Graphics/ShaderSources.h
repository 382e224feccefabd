// The table of all shaders. To add a shader, add a row in the source file. Names of values that materials set begin
// with "_". Such a value can be a float, vec4, mat4 or texture.
#pragma once
#include "Platform/Graphics/Gl.h"
#include "Platform/Math/Vector.h"
#include <span>

namespace qd {

struct ShaderSource {
    struct Switch {
        const char* Keyword;             // the shader's text gets a #define of this name
        const char* Property = nullptr;  // if set, the switch only works while the material has this value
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
    RenderState State = {};  // used unless the material sets other values
    std::vector<Switch> Switches = {};
    std::vector<Default> Defaults = {};
    std::vector<Tag> Tags = {};
};

std::span<const ShaderSource> ShaderSources();

// The beginning of all shaders, with the parts of a vertex and the values from cameras and renderers. Three names are
// defined if needed. "MULTIPLIED" means that cameras have drawn "_MainTex", so its colours are multiplied by its
// opacity; `Faded` keeps them so. "ADDED" means that the material adds light, "COMPARED" that it keeps the larger value
// of each colour.
extern const char* const VERTEX_PREFIX;
extern const char* const FRAGMENT_PREFIX;

}  // namespace qd
