// Reads pictures and materials as assets, and as fields in content.
#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Base/JsonForward.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

struct Reading;

extern const AssetKind TEXTURE_KIND, CUBE_MAP_KIND;
extern const AssetKind SURFACE_KIND;  // textures of models: they repeat, and their fourth channel isn't opacity
// For tests, which draw only few of the pictures that they load: a picture is then read when it is first drawn.
void ReadPicturesLate(bool value);

// A material's file:
// {"Shader": "TexturedColorSprite", "Queue": 100, "Keywords": ["USE_ALPHA_TEXTURES"], "Tags": {"DualTint": "yes"},
//  "Values": {"_MainTex": "GameAssets/Stars.png", "_Color": "#FFB659", "_Alpha": 0.5, "_LightDir": [0, 0, 1],
//             "_BumpMap": {"Surface": "GameAssets/Steel.png"}}}
extern const AssetKind MATERIAL_KIND;

// Content names a texture by the path of a picture, or of a cube map "…_cube.png".
bool ReadValue(Ref<Texture>& field, const Json& json, Reading& reading);
bool ReadValue(Ref<Material>& field, const Json& json, Reading& reading);  // the path of a material
bool ReadValue(ShaderValues& field, const Json& json, Reading& reading);   // as "Values" above

}  // namespace qd
