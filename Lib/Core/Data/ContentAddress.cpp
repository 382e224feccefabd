/*
 * Works out facts from the text of an asset's address: its type by the ending, the key for
 * lookups, and the addresses of smaller versions of a texture. `GetResourceType` rests on
 * `StripExtension`, and `KeyOf` rests on `GetResourceType`, so a change to how endings are found
 * affects them all. The two functions for sized text at the end are a pair: one must read what the
 * other writes.
 */
#include "Lib/Core/Data/ContentAddress.h"
#include "Platform/Base/Culture.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Models/ModelTemplate.h"
#include "Platform/Sound/AudioClip.h"
#include "Platform/Templates/Template.h"

namespace qd {

// The result includes the dot, and is empty if the address has no extension.
static std::string_view ExtensionOf(std::string_view url) {
    return url.substr(ContentAddress::StripExtension(url).size());
}

std::string_view ContentAddress::StripExtension(std::string_view url) {
    // Slashes are searched for too, so that a dot in a folder's name isn't taken for an extension:
    // "v1.2/ship" stays whole, while "v1.2/ship.png" loses ".png".
    const size_t dot = url.find_last_of("./\\");
    return dot != std::string_view::npos && url[dot] == '.' ? url.substr(0, dot) : url;
}

ResourceType ContentAddress::GetResourceType(std::string_view url) {
    static constexpr std::pair<std::string_view, ResourceType> TYPES[] = {{".png", ResourceType::Image},
        {".gif", ResourceType::Image}, {".exr", ResourceType::Image}, {".tga", ResourceType::Image},
        {".txt", ResourceType::Text}, {".json", ResourceType::Text}, {".bytes", ResourceType::BinaryDescriptorPack},
        {".moldex", ResourceType::Template}, {".template", ResourceType::Template}, {".prefab", ResourceType::Template},
        {".kapsel", ResourceType::AssetBundle}, {".asset", ResourceType::DataAsset}, {".wav", ResourceType::Audio},
        {".mat", ResourceType::Material}, {".fbx", ResourceType::Mesh}, {".glb", ResourceType::Mesh}};
    for (const auto& [ending, type] : TYPES)
        if (EqualIgnoringCase(ExtensionOf(url), ending))
            return type == ResourceType::Image && url.find("_cube") != std::string_view::npos ? ResourceType::Cubemap
                                                                                              : type;
    return ResourceType::None;
}

const AssetKind* ContentAddress::KindOf(ResourceType type) {
    switch (type) {
        case ResourceType::None: return nullptr;
        case ResourceType::Image: return &TEXTURE_KIND;
        // Both types load as plain bytes; parsing them is left to the user of the asset.
        case ResourceType::Text:
        case ResourceType::BinaryDescriptorPack: return &BYTES_KIND;
        case ResourceType::Template: return &TEMPLATE_KIND;
        case ResourceType::AssetBundle: return &BUNDLE_KIND;
        case ResourceType::DataAsset: return &RECORD_KIND;
        case ResourceType::Audio: return &SOUND_KIND;
        case ResourceType::Material: return &MATERIAL_KIND;
        case ResourceType::Mesh: return &MODEL_KIND;
        case ResourceType::Cubemap: return &CUBE_MAP_KIND;
    }
    return nullptr;
}

std::string ContentAddress::KeyOf(std::string_view url) {
    // All template endings lead to a key that ends with ".moldex", so the ending used in a request
    // doesn't matter.
    if (GetResourceType(url) == ResourceType::Template) return TemplatePath(url) + ".moldex";
    std::string key;
    AppendLower(key, url);
    // With this, "Ships\A.png" and "ships/a.png" have the same key.
    std::ranges::replace(key, '\\', '/');
    return key;
}

// `Name` points into the caller's text, which must outlive this object. `Folder` is a copy,
// because its backslashes are replaced.
struct UrlParts {
    explicit UrlParts(std::string_view url) {
        const size_t slash = url.find_last_of("/\\");
        Name = slash == std::string_view::npos ? url : url.substr(slash + 1);
        Folder = url.substr(0, url.size() - Name.size());
        std::ranges::replace(Folder, '\\', '/');
    }

    std::string Folder;  // ends with a "/", or is empty
    std::string_view Name;
};

std::string ContentAddress::GetMipUrl(std::string_view url) {
    const UrlParts parts(url);
    // The "_2" goes before "_alpha", so that suffix stays next to the extension:
    // "ui/ship_alpha.png" becomes "ui/mips/ship_2_alpha.png", and "ui/ship.png" becomes
    // "ui/mips/ship_2.png". A name without a dot is returned unchanged.
    size_t cut = parts.Name.rfind("_alpha.");
    if (cut == std::string_view::npos) cut = parts.Name.rfind('.');
    if (cut == std::string_view::npos) return std::string(url);
    return parts.Folder + "mips/" + std::string(parts.Name.substr(0, cut)) + "_2" + std::string(parts.Name.substr(cut));
}

std::string ContentAddress::GetMidLevelTextureUrl(std::string_view url) {
    const UrlParts parts(url);
    // For example, "ui/ship.png" becomes "ui/lodmedium/ship_lodmedium.png".
    return parts.Folder + "lodmedium/" + std::string(StripExtension(parts.Name)) + "_lodmedium"
        + std::string(ExtensionOf(parts.Name));
}

void AppendSizedText(std::string& bytes, std::string_view text) {
    auto rest = static_cast<uint32_t>(text.size());
    // The length is written in groups of seven bits, the lowest first, and 128 is added to each
    // byte that has a successor. 300 gives 172 (44 + 128) and then 2. The cast to `char` drops the
    // higher bits.
    for (; rest > 127; rest >>= 7) bytes += static_cast<char>(rest | 128);
    bytes += static_cast<char>(rest);
    bytes += text;
}

std::string_view ReadSizedText(ByteReader& reader) {
    uint64_t length = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        const auto byte = reader.Read<uint8_t>();
        // Each byte adds seven bits above those before it: 172 and 2 give 44 + (2 << 7) = 300. The
        // sum has 64 bits, as five groups can exceed 32.
        length |= static_cast<uint64_t>(byte & 127) << shift;
        // A byte below 128 is the last one of the length, and the text itself follows.
        if (byte < 128) return reader.Take(length);
    }
    // A length can't have more than five bytes. This marks the reader as failed.
    return reader.Take(UINT64_MAX);
}

}  // namespace qd
