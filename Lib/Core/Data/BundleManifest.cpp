/*
 * Builds the map from asset to bundle out of two manifests, and writes both formats. `Read` parses
 * the old binary file first, then lays the new text file over it, so the order of `ReadOld` and
 * `ReadNew` decides which entry wins. Keys go through `KeyOf` both when stored and when looked up,
 * and the assets of a bundle share one info object.
 */
#include "Lib/Core/Data/BundleManifest.h"
#include "Lib/Core/Data/ContentAddress.h"

namespace qd {

using ContentAddress::KeyOf;

// A manifest is itself packed in a bundle, and its content is the first file in there.
static bool ReadFirst(const Bundle& bundle, std::string& bytes, std::string& problem) {
    if (!bundle.Names().empty()) return bundle.Read(bundle.Names()[0], bytes, &problem);
    problem = "the manifest is empty";
    return false;
}

bool BundleManifest::Read(const Bundle& oldFile, const Bundle& newFile, std::string& problem) {
    std::string oldBytes, newText;
    // Everything is read into a separate manifest that replaces this one only at the end, so a
    // failure changes nothing here.
    BundleManifest read;
    if (!ReadFirst(oldFile, oldBytes, problem) || !ReadFirst(newFile, newText, problem)
        || !read.ReadOld(oldBytes, problem))
        return false;
    read.ReadNew(newText);
    *this = std::move(read);
    return true;
}

// The records follow each other without a total count, so the end of the bytes ends the list.
// Empty input is valid and gives no bundles.
bool BundleManifest::ReadOld(std::string_view bytes, std::string& problem) {
    ByteReader reader(bytes);
    while (reader.Left() > 0 && !reader.HasFailed()) {
        auto info = New<AssetBundleInfo>();
        info->Url = ReadSizedText(reader);
        info->LengthBytes = reader.Read<int64_t>();
        info->Hash = ReadSizedText(reader);
        const auto count = reader.Read<int32_t>();
        // the first of several bundles with the same asset is used
        for (int i = 0; i < count && !reader.HasFailed(); ++i) mBundles.emplace(KeyOf(ReadSizedText(reader)), info);
    }
    if (reader.HasFailed()) problem = "the manifest ends within a bundle's record";
    return !reader.HasFailed();
}

void BundleManifest::ReadNew(std::string_view text) {
    // Skips the UTF-8 byte order mark, which would otherwise become part of the first asset's
    // address.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    // The assets of one bundle share one `AssetBundleInfo`.
    std::map<std::string, Ref<AssetBundleInfo>, std::less<>> known;
    // Starting with the old file's bundles lets an unchanged bundle keep its `LengthBytes`, which
    // the new file doesn't contain.
    for (const auto& [asset, info] : mBundles) known.emplace(info->Url, info);
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
        // This removes the line and one end character. After "\r\n" the "\n" is left over and
        // gives an empty line, which is skipped for having too few fields.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        const auto fields = Split(line, ',');
        if (fields.size() < 4) continue;
        Ref<AssetBundleInfo>& info = known[std::string(fields[1])];
        // Another hash means another file, so it gets a new info with an unknown length. Assets
        // that only the old file lists keep the old info with the old hash.
        if (!info || info->Hash != fields[3]) {
            info = New<AssetBundleInfo>();
            info->Url = fields[1];
            info->Hash = fields[3];
        }
        info->UrlWithPrefix = fields[2];
        mBundles[KeyOf(fields[0])] = info;
        // The first line whose prefixed address contains `PRELOAD_FILE` decides.
        if (!mPreload && info->UrlWithPrefix.find(PRELOAD_FILE) != std::string::npos) mPreload = info;
    }
}

const AssetBundleInfo* BundleManifest::Find(std::string_view url) const {
    // The address is tried as it is, then with "data/" in front: "ships/a.png" also finds an asset
    // listed as "data/ships/a.png".
    for (const std::string& key : {KeyOf(url), "data/" + KeyOf(url)})
        if (const auto found = mBundles.find(key); found != mBundles.end()) return found->second.Get();
    return nullptr;
}

std::string BundleManifest::WriteOld(std::span<const Entry> entries) {
    std::string bytes;
    // The type of the argument sets the size: `LengthBytes` takes eight bytes and the asset count
    // four, just as `ReadOld` reads them.
    const auto append = [&](auto number) { bytes.append(reinterpret_cast<const char*>(&number), sizeof number); };
    for (const Entry& entry : entries) {
        AppendSizedText(bytes, entry.Bundle.Url);
        append(entry.Bundle.LengthBytes);
        AppendSizedText(bytes, entry.Bundle.Hash);
        append(static_cast<int32_t>(entry.Assets.size()));
        for (const std::string& asset : entry.Assets) AppendSizedText(bytes, asset);
    }
    return bytes;
}

// Nothing is escaped, so addresses must not contain commas or line breaks. A bundle without assets
// leaves no line.
std::string BundleManifest::WriteNew(std::span<const Entry> entries) {
    std::string text;
    for (const Entry& entry : entries)
        for (const std::string& asset : entry.Assets)
            text += asset + "," + entry.Bundle.Url + "," + entry.Bundle.UrlWithPrefix + "," + entry.Bundle.Hash + "\n";
    return text;
}

}  // namespace qd
