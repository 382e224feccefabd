// Loads textures and materials as assets. Template files can name them in fields of the types below.
#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Base/JsonForward.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

struct Reading;

extern const AssetKind TEXTURE_KIND, CUBE_MAP_KIND;
// textures of models: they repeat, and their fourth channel isn't opacity but reflection
extern const AssetKind SURFACE_KIND;
// For tests: loads a picture only when it is first drawn, since tests draw few of the pictures that they name.
void ReadPicturesWhenDrawn(bool value);

// Materials. Such a file looks like this:
//   {"Shader": "TexturedColorSprite", "Queue": 100, "Keywords": ["USE_ALPHA_TEXTURES"], "Tags": {"DualTint": "yes"},
//    "Values": {"_MainTex": "GameAssets/Stars.png", "_Color": "#FFB659", "_Alpha": 0.5, "_LightDir": [0, 0, 1],
//               "_BumpMap": {"Surface": "GameAssets/Steel.png"}}}
extern const AssetKind MATERIAL_KIND;

// `json` is the path of a picture, or of a cube map, which ends with "_cube.png".
bool ReadValue(Ref<Texture>& field, const Json& json, Reading& reading);
bool ReadValue(Ref<Material>& field, const Json& json, Reading& reading);
bool ReadValue(ShaderValues& field, const Json& json, Reading& reading);  // `json` is an object like "Values" above

}  // namespace qd
