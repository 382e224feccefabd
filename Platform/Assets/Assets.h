// Loads assets, such as pictures, sounds and models.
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

// Describes a kind of asset, such as pictures, and how it is made from a file. There is one constant for each kind.
struct AssetKind {
    std::string_view Name;
    // The endings of file names. If a path has none of them, they are added in this order until there is such a file.
    std::vector<std::string_view> Endings;
    // Runs on a worker thread. Returns null for a broken file.
    Ref<ZelObject> (*Read)(std::string bytes, std::string& problem);
    // Makes the asset from what `Read` has returned, if this has to happen on the main thread.
    Ref<ZelObject> (*Finish)(ZelObject& read) = nullptr;
    // Returns the asset that the game gets if the file is broken.
    Ref<ZelObject> (*Placeholder)() = nullptr;
    size_t (*MemorySize)(const ZelObject& asset) = nullptr;  // null: an asset takes about as much memory as its file
    // Lists other assets that `Finish` will load, so that worker threads read them first. An asset mustn't need an
    // asset of its own kind, not even through others.
    std::vector<AssetNeed> (*ListNeeds)(const ZelObject& read) = nullptr;
    bool IsKept = false;  // whether `Assets::KeepUnused` keeps assets of this kind; needs a `MemorySize`
};
struct LoadedAsset {
    std::string Name;
    size_t Bytes;
};

// The bytes of a file, as they are.
struct BytesAsset : ZelObject {
    explicit BytesAsset(std::string bytes) : Bytes(std::move(bytes)) {}
    const std::string Bytes;
};
extern const AssetKind BYTES_KIND, BUNDLE_KIND;

// Loads assets. Worker threads read and decode the files. All functions are for the main thread.
//
// Each request gets exactly one answer: the asset, a stand-in if the file is broken, or null if there is no such file.
// An answer that is known at once comes during the call, other answers at the start of a frame. An asset is deleted
// when its last `Ref` is gone, unless its kind has `IsKept`.
class Assets {
public:
    using Answer = CallWith<Ref<ZelObject>>;

    // Sets the folder from which assets are loaded. Their names are found in any letter case, with or without their
    // ending, and with or without "assets/" in front. All requests for a file return the same object. If `folder` is
    // empty, there are no assets.
    static void SetFolder(const std::string& folder);
    static bool Has(std::string_view path, const AssetKind& kind) { return !FindFile(path, kind).empty(); }
    static void Load(std::string_view path, const AssetKind& kind, const Ref<Answer>& answer);
    static Ref<ZelObject> LoadNow(std::string_view path, const AssetKind& kind);
    // Returns the name by which the asset can be loaded again. Empty: it has none.
    static std::string NameOf(const ZelObject& asset, const AssetKind& kind);

    static void LoadFrom(
        const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind, const Ref<Answer>& answer);
    static Ref<ZelObject> LoadNowFrom(const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind);
    // Makes an asset from bytes. `name` is only used in error messages.
    static void Decode(std::string_view name, std::string bytes, const AssetKind& kind, const Ref<Answer>& answer);

    // Keeps assets in memory that are no longer used, as long as all assets together take at most `bytes`. Those that
    // were requested last stay longest. By default, none are kept.
    static void KeepUnused(size_t bytes);

    static std::vector<LoadedAsset> ListLoaded(const AssetKind& kind);  // those that are in use

    // The name of the asset that `AssetKind::Finish` is making at this moment, for messages.
    static std::string_view NameOfFinished();

private:
    static std::string FindFile(std::string_view path, const AssetKind& kind);
};

}  // namespace qd
