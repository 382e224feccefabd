// Addresses of content: which kind of file one belongs to, and other addresses that follow from it.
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
ResourceType GetResourceType(std::string_view url);  // by the ending of the address
const AssetKind* KindOf(ResourceType type);          // null for `None`
std::string_view StripExtension(std::string_view url);
// Gives an address one spelling, as a key for maps: small letters, "/" between folders, and for templates no folders
// that may be left out.
std::string KeyOf(std::string_view url);

std::string GetMipUrl(std::string_view url);  // the address of the same picture at half its size
std::string GetMidLevelTextureUrl(std::string_view url);
}  // namespace ContentAddress

// Writes a text as the files of this folder have it: its length in up to five bytes of seven bits, the lowest bits
// first, then the text in UTF-8.
void AppendSizedText(std::string& bytes, std::string_view text);
std::string_view ReadSizedText(ByteReader& reader);  // a view into the data

}  // namespace qd
