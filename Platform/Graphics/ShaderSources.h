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
        const char* Property = nullptr;  // if set, the switch only works while the material has a value of this name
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

// The beginning of all shaders: the data of a vertex, and the values that cameras and renderers set. A shader can check
// whether these names are defined:
// - "MULTIPLIED": the colours of the texture "_MainTex" are already multiplied by their opacity
// - "ADDED": the material adds light to what is behind it
// - "COMPARED": the material keeps the larger value of each colour
//
// To change the opacity of a colour, use `Faded`, which works with and without "MULTIPLIED".
extern const char* const VERTEX_PREFIX;
extern const char* const FRAGMENT_PREFIX;

}  // namespace qd
