#pragma once
#include "Platform/Assets/Bundle.h"
#include <map>

namespace qd {

// A file with many assets on the content server.
struct AssetBundleInfo : ZelObject {
    std::string Url;  // relative, such as "ships/rebel.kapsel"
    // another address of the same file
    std::string UrlWithPrefix;
    std::string Hash;         // the result of `DigestOf` for the file's bytes
    int64_t LengthBytes = 0;  // 0 if unknown
};

// Tells which bundle contains an asset. This is read from an old and a new file. If both list an asset, the new one is
// used.
class BundleManifest {
public:
    static constexpr std::string_view OLD_FILE = "manifest.kapsel", ManifestFileName = "manifest_new.kapsel",
                                      PRELOAD_FILE = "preload.kapsel";
    // False if one of the files is broken, which leaves the manifest unchanged.
    [[nodiscard]] bool Read(const Bundle& oldFile, const Bundle& newFile, std::string& problem);
    // The bundle that contains the asset, or null. The address may begin with "data/" or not.
    const AssetBundleInfo* Find(std::string_view url) const;
    const AssetBundleInfo* Preload() const { return mPreload.Get(); }
    size_t Count() const { return mBundles.size(); }

    struct Entry {
        AssetBundleInfo& Bundle;
        std::vector<std::string> Assets;  // addresses
    };
    static std::string WriteOld(std::span<const Entry> entries);
    static std::string WriteNew(std::span<const Entry> entries);

private:
    [[nodiscard]] bool ReadOld(std::string_view bytes, std::string& problem);
    void ReadNew(std::string_view text);
    std::map<std::string, Ref<AssetBundleInfo>> mBundles;  // by the result of `KeyOf` for the asset's address
    Ref<AssetBundleInfo> mPreload;
};

}  // namespace qd
