/*
 * Reads picture and material files and turns them into textures, cube maps and materials. Each
 * `AssetKind` near the end gathers the functions for one kind of asset, among them one that reads
 * the bytes and one that finishes the result. A material passes through three of them:
 * `ReadMaterial` parses the JSON, `TexturesOf` lists the pictures it names, and `FinishMaterial`
 * checks the fields and builds the material. The `ReadValue` functions for textures and materials
 * lead from a path in JSON to the loaded asset.
 */
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {
namespace {

// While this is true, PNG textures are kept undecoded in memory until they are needed, and nothing
// is uploaded on loading.
std::atomic<bool> sReadsLate = false;

template <FourthChannel F> Ref<PixelTexture> MakeLateTexture(std::string png) {
    const auto number = [head = png.data()](size_t at) {  // reads a number of two bytes from the PNG file's header
        return static_cast<uint8_t>(head[at]) << 8 | static_cast<uint8_t>(head[at + 1]);
    };
    // A PNG file stores its width in bytes 16 to 19 and its height in bytes 20 to 23, highest byte
    // first. The lower two bytes are enough up to 65535: 2 and 88 give 2 * 256 + 88 = 600. This
    // must happen before `png` is moved, since `number` points into it.
    const int width = number(18), height = number(22);
    return New<PixelTexture>(width, height, [png = std::move(png)] {
        Image image;
        return WithMipMaps(ReadImage(png, image) ? std::move(image) : StandInImage(), 32, F);
    });
}

template <FourthChannel F> Ref<ZelObject> ReadTexture(std::string bytes, std::string& problem) {
    constexpr size_t HEAD = 24;
    Image image;
    Ref<PixelTexture> texture;
    // The length is checked because `MakeLateTexture` reads up to byte 23. Other formats are
    // decoded at once.
    if (sReadsLate && bytes.size() > HEAD && bytes.starts_with("\x89PNG"))
        texture = MakeLateTexture<F>(std::move(bytes));
    else if (ReadImage(bytes, image, &problem)) texture = New<PixelTexture>(WithMipMaps(std::move(image), 32, F));
    else return nullptr;
    if (F == FourthChannel::ANYTHING) texture->SetWrap(TextureWrap::REPEAT);
    return texture;
}

Ref<ZelObject> ReadCubeMap(std::string bytes, std::string& problem) {
    Image image;
    return ReadImage(bytes, image, &problem) ? New<CubeMap>(image) : nullptr;
}

// Copies a texture to the graphics device as soon as it is loaded. Otherwise, the first frame of a scene would have to
// copy all of its textures.
Ref<ZelObject> UploadTexture(ZelObject& read) {
    if (!sReadsLate) static_cast<Texture&>(read).Bind(0);
    return &read;
}

size_t TextureSize(const ZelObject& asset) {
    // 256 x 256 pixels of 4 bytes give 262144 bytes, and 349525 with mipmaps.
    const auto& texture = static_cast<const Texture&>(asset);
    // Mipmaps add a third to the texture's size.
    return static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height()) * sizeof(Color32) * 4 / 3;
}

template <class T> Ref<ZelObject> StandInTexture() { return New<T>(StandInImage()); }

// A material as JSON, which a worker thread has read. The main thread then loads its textures.
struct MaterialText : ZelObject {
    Json Content;
};

// A type of its own, so that the `ReadValue` below is chosen for the field `Tags`.
struct MaterialTags {
    std::vector<std::pair<std::string, std::string>> List;
};

bool ReadValue(MaterialTags& field, const Json& json, Reading& reading) {
    if (!json.is_object()) return Expected("texts by name", json, reading);
    bool isGood = true;
    // `&=` calls `ReadValue` even after a failure, so each wrong entry is reported.
    for (const auto& [name, value] : json.items())
        isGood &= ReadValue(field.List.emplace_back(name, "").second, value, reading);
    return isGood;
}

struct MaterialFields {
    DESCRIBED_RECORD(MaterialFields)
    FIELD(std::string, Name);
    FIELD(std::string, Shader);
    FIELD(int, Queue) = 0;
    FIELD(std::vector<std::string>, Keywords);
    FIELD(MaterialTags, Tags);
    // `TexturesOf` looks for this field by its name in the JSON, so both must be renamed together.
    FIELD(ShaderValues, Values);
    DESCRIBED_END
};

Ref<ZelObject> ReadMaterial(std::string bytes, std::string& problem) {
    auto text = New<MaterialText>();
    return ParseJson(bytes, text->Content, &problem) ? text : nullptr;
}

const AssetKind& KindOfTexture(std::string_view path) {
    // "sky_cube.png" is a cube map and "sky.png" a picture.
    return path.substr(0, path.rfind('.')).ends_with("_cube") ? CUBE_MAP_KIND : TEXTURE_KIND;
}

// Works on JSON whose fields haven't been checked yet, so it passes over values of an unexpected
// type and leaves complaints to `FinishMaterial`. The kinds chosen here must match those in
// `ReadShaderValue`, which asks for the same files again.
std::vector<AssetNeed> TexturesOf(const ZelObject& read) {
    std::vector<AssetNeed> needs;
    const Json& content = static_cast<const MaterialText&>(read).Content;
    const auto values = content.is_object() ? content.find("Values") : content.end();
    if (values == content.end() || !values->is_object()) return needs;
    for (const auto& [name, value] : values->items()) {
        if (value.is_string() && !value.get_ref<const std::string&>().starts_with('#'))
            needs.push_back({value, &KindOfTexture(value.get_ref<const std::string&>())});
        else if (value.is_object() && value.contains("Surface") && value["Surface"].is_string())
            needs.push_back({value["Surface"], &SURFACE_KIND});
    }
    return needs;
}

Ref<ZelObject> FinishMaterial(ZelObject& read) {
    MaterialFields fields;
    Reading reading;
    if (!ReadValue(fields, static_cast<MaterialText&>(read).Content, reading)) throw Error(reading.Problems.front());
    auto material = New<Material>(fields.Shader);
    if (!material->GetShader()) throw Error("there is no shader " + fields.Shader);
    material->SetName(fields.Name);
    material->SetQueue(fields.Queue);
    for (const std::string& keyword : fields.Keywords) material->EnableKeyword(keyword);
    for (const auto& [name, value] : fields.Tags.List) material->SetTag(name, value);
    // Replaces the values as a whole instead of merging them.
    static_cast<ShaderValues&>(*material) = std::move(fields.Values);
    return material;
}

Ref<ZelObject> StandInMaterial() {
    auto material = New<Material>("TexturedColorSprite");
    material->Set("_MainTex", New<PixelTexture>(StandInImage()));
    return material;
}

template <class T> bool ReadAsset(Ref<T>& field, const AssetKind& kind, const Json& json, Reading& reading) {
    std::string path;
    if (!ReadValue(path, json, reading)) return false;
    Ref<ZelObject> asset = Assets::LoadNow(path, kind);
    // The cast gives null for a missing asset as well as for one of another type. `field` then
    // keeps its old value.
    if (T* found = dynamic_cast<T*>(asset.Get())) return field = found, true;
    return Expected("the path of a " + std::string(kind.Name), json, reading);
}

bool ReadShaderValue(ShaderValues& values, const std::string& name, const Json& json, Reading& reading) {
    if (json.is_number()) return values.Set(name, json.get<float>()), true;
    // Colours must come before paths, since both are strings.
    if (json.is_string() && json.get_ref<const std::string&>().starts_with('#')) {
        Color color;
        return ReadValue(color, json, reading) && (values.Set(name, color), true);
    }
    if (json.is_string()) {
        Ref<Texture> texture;
        return ReadValue(texture, json, reading) && (values.Set(name, texture), true);
    }
    if (json.is_object() && json.size() == 1 && json.contains("Surface")) {
        Ref<Texture> surface;
        return ReadAsset(surface, SURFACE_KIND, json["Surface"], reading) && (values.Set(name, surface), true);
    }
    std::vector<float> numbers;
    if (!json.is_array() || json.size() > 4 || !ReadValue(numbers, json, reading))
        return Expected("a number, a colour, up to four numbers or a picture", json, reading);
    // Missing numbers become 0: [1, 2] gives (1, 2, 0, 0).
    numbers.resize(4);
    return values.Set(name, Vector4(numbers[0], numbers[1], numbers[2], numbers[3])), true;
}

}  // namespace

DESCRIBE_RECORD(MaterialFields)

void ReadPicturesWhenDrawn(bool value) { sReadsLate = value; }

const AssetKind TEXTURE_KIND{"picture", {".png", ".jpg", ".jpeg", ".tga"}, ReadTexture<FourthChannel::OPACITY>,
    UploadTexture, StandInTexture<PixelTexture>, TextureSize, nullptr, true};
// Differs from `TEXTURE_KIND` in the meaning of the fourth channel, and `ReadTexture` makes these
// textures repeat.
const AssetKind SURFACE_KIND{"surface", {".png", ".jpg", ".jpeg", ".tga"}, ReadTexture<FourthChannel::ANYTHING>,
    UploadTexture, StandInTexture<PixelTexture>, TextureSize, nullptr, true};
const AssetKind CUBE_MAP_KIND{"cube map", {".png", ".jpg", ".jpeg", ".tga"}, ReadCubeMap, UploadTexture,
    StandInTexture<CubeMap>, TextureSize, nullptr, true};
const AssetKind MATERIAL_KIND{"material", {".mat"}, ReadMaterial, FinishMaterial, StandInMaterial, nullptr, TexturesOf};

bool ReadValue(Ref<Texture>& field, const Json& json, Reading& reading) {
    // JSON of another type gets a kind too, so that `ReadAsset` can report it.
    const std::string_view path = json.is_string() ? std::string_view(json.get_ref<const std::string&>()) : "";
    return ReadAsset(field, KindOfTexture(path), json, reading);
}

bool ReadValue(Ref<Material>& field, const Json& json, Reading& reading) {
    return ReadAsset(field, MATERIAL_KIND, json, reading);
}

bool ReadValue(ShaderValues& field, const Json& json, Reading& reading) {
    if (!json.is_object()) return Expected("values by name", json, reading);
    bool isGood = true;
    for (const auto& [name, value] : json.items()) {
        if (ReadShaderValue(field, name, value, reading)) continue;
        // The failed call has added its problem last. The name is put before it, so that the
        // message says which value is wrong.
        reading.Problems.back().insert(0, "." + name);
        isGood = false;
    }
    return isGood;
}

}  // namespace qd
