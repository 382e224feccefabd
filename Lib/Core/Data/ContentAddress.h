#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Base/ByteReader.h"

namespace qd {

enum class ResourceType {
    None,
    Image,
    Text,
    Template,
    BinaryDescriptorPack,
    AssetBundle,
    DataAsset,
    Audio,
    Material,
    Mesh,
    Cubemap
};

namespace ContentAddress {
ResourceType GetResourceType(std::string_view url);  // judges by the file extension
const AssetKind* KindOf(ResourceType type);          // null for `None`
std::string_view StripExtension(std::string_view url);
// Returns the address in the form in which it is looked up: in lower case, with "/" between folders.
std::string KeyOf(std::string_view url);

std::string GetMipUrl(std::string_view url);  // the address of the picture at half its size
std::string GetMidLevelTextureUrl(std::string_view url);
}  // namespace ContentAddress

// Appends the length of the text, then the text in UTF-8. The length takes up to five bytes with seven bits each, the
// lowest bits first.
void AppendSizedText(std::string& bytes, std::string_view text);
std::string_view ReadSizedText(ByteReader& reader);  // returns a view into the reader's data

}  // namespace qd
