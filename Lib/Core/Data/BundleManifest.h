#pragma once
#include "Platform/Assets/Bundle.h"
#include <map>

namespace qd {

// One bundle of the content network.
struct AssetBundleInfo : ZelObject {
    std::string Url;            // relative, as "ships/rebel.kapsel"
    std::string UrlWithPrefix;  // identifies the preload bundle
    std::string Hash;           // `DigestOf` its bytes
    int64_t LengthBytes = 0;    // 0 when it isn't known
};

// Knows which bundle has which asset, from two files. If both list an asset, the newer file counts.
class BundleManifest {
public:
    static constexpr std::string_view OLD_FILE = "manifest.kapsel", ManifestFileName = "manifest_new.kapsel",
                                      PRELOAD_FILE = "preload.kapsel";
    // False when one of the files is broken. The manifest then stays as it was.
    [[nodiscard]] bool Read(const Bundle& oldFile, const Bundle& newFile, std::string& problem);
    // The bundle that has the asset with this address, whose leading "data/" may be left out. Null when there is none.
    const AssetBundleInfo* Find(std::string_view url) const;
    const AssetBundleInfo* Preload() const { return mPreload.Get(); }
    size_t Count() const { return mBundles.size(); }

    struct Entry {
        AssetBundleInfo& Bundle;
        std::vector<std::string> Assets;  // the addresses of its assets
    };
    static std::string WriteOld(std::span<const Entry> entries);
    static std::string WriteNew(std::span<const Entry> entries);

private:
    [[nodiscard]] bool ReadOld(std::string_view bytes, std::string& problem);
    void ReadNew(std::string_view text);
    std::map<std::string, Ref<AssetBundleInfo>> mBundles;  // by the asset's key
    Ref<AssetBundleInfo> mPreload;
};

}  // namespace qd
