// What the game shows and plays, made from files.
#pragma once
#include "Platform/Assets/Bundle.h"
#include "Platform/Base/Call.h"
#include <functional>

namespace qd {

struct AssetKind;
struct AssetNeed {
    std::string Path;
    const AssetKind* Kind;
};

// How the bytes of a file become an asset. Each kind is one constant.
struct AssetKind {
    std::string_view Name;  // the kind's name in messages
    // The endings of its files. They are tried in this order if a path has another ending or none.
    std::vector<std::string_view> Endings;
    // Runs on a worker; returns null for a broken file.
    Ref<ZelObject> (*Read)(std::string bytes, std::string& problem);
    // Turns what `Read` has returned into the asset, if only the main thread can do that.
    Ref<ZelObject> (*Finish)(ZelObject& read) = nullptr;
    // The asset that the game gets in place of a broken file.
    Ref<ZelObject> (*StandIn)() = nullptr;
    size_t (*MemorySize)(const ZelObject& asset) = nullptr;  // null: an asset takes about as much memory as its file
    // Lists the assets that `Finish` will ask for, so that workers read them, too. No kind may need itself, not even
    // through others.
    std::vector<AssetNeed> (*ListNeeds)(const ZelObject& read) = nullptr;
    bool IsKept = false;  // whether `Assets::KeepUnused` applies; needs a `MemorySize`
};
struct LoadedAsset {
    std::string Name;
    size_t Bytes;
};

// The plain bytes of a file.
struct BytesAsset : ZelObject {
    explicit BytesAsset(std::string bytes) : Bytes(std::move(bytes)) {}
    const std::string Bytes;
};
extern const AssetKind BYTES_KIND, BUNDLE_KIND;

// Loads assets. Workers read and decode the files. For the main thread.
//
// Each request is answered exactly once: with the asset, with a stand-in if the file is broken (the log then says why),
// or with null if there is no such file. If the answer is known at once, it comes during the call, so the caller must
// be ready for it. Other answers come at the start of a frame. An asset is deleted when its last `Ref` is gone, unless
// its kind has `IsKept`.
class Assets {
public:
    using Answer = CallWith<Ref<ZelObject>>;

    // The built-in set has all files below a folder. Their names are found in any letter case, with or without their
    // ending and "assets/" in front. All requests for the same file return the same object. An empty `folder` means
    // that there is no set.
    static void SetFolder(const std::string& folder);
    static bool Has(std::string_view path, const AssetKind& kind) { return !FindFile(path, kind).empty(); }
    static void Load(std::string_view path, const AssetKind& kind, const Ref<Answer>& answer);
    static Ref<ZelObject> LoadNow(std::string_view path, const AssetKind& kind);
    // The name by which the asset can be loaded again; empty: it has none.
    static std::string NameOf(const ZelObject& asset, const AssetKind& kind);

    static void LoadFrom(
        const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind, const Ref<Answer>& answer);
    static Ref<ZelObject> LoadNowFrom(const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind);
    // Makes an asset from bytes that didn't come from a file. The name is for messages.
    static void Decode(std::string_view name, std::string bytes, const AssetKind& kind, const Ref<Answer>& answer);

    // Keeps assets of the built-in set that are no longer in use, as long as all assets together take at most so many
    // bytes. Those that were requested last stay longest. By default none are kept.
    static void KeepUnused(size_t bytes);

    static std::vector<LoadedAsset> ListLoaded(const AssetKind& kind);  // assets that are in use

    // The name of the asset that a kind's `Finish` is making, for its messages.
    static std::string_view NameOfFinished();

private:
    static std::string FindFile(std::string_view path, const AssetKind& kind);
};

}  // namespace qd
