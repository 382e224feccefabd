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
    // Endings of its files, tried in this order where a path has another one or none.
    std::vector<std::string_view> Endings;
    Ref<ZelObject> (*Read)(std::string bytes, std::string& problem);  // on a worker; null for a broken file
    // Makes the asset of what was read, where only the main thread can do that.
    Ref<ZelObject> (*Finish)(ZelObject& read) = nullptr;
    // The asset that the game gets in place of a broken file.
    Ref<ZelObject> (*StandIn)() = nullptr;
    size_t (*MemorySize)(const ZelObject& asset) = nullptr;  // none: about as much as its file
    // What `Finish` will ask for, so that workers read it, too. No kind may need itself, not even by way of others.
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

// Loads assets; workers read and decode. For the main thread.
//
// Each request is answered exactly once: with the asset, with a stand-in when the file is broken (the log then says
// why), or with null when there is no such file. What is known at once is answered inside the call, so be ready before
// you ask; the rest comes at the start of a frame. An asset that nobody holds any more is deleted, unless its kind has
// `IsKept`.
class Assets {
public:
    using Answer = CallWith<Ref<ZelObject>>;

    // The built-in set: the files below a folder. Their names are found in any letter case, with or without their
    // ending and "assets/" in front. Whoever asks for the same file gets the same object. No folder: no set.
    static void SetFolder(const std::string& folder);
    static bool Has(std::string_view path, const AssetKind& kind) { return !FindFile(path, kind).empty(); }
    static void Load(std::string_view path, const AssetKind& kind, const Ref<Answer>& answer);
    static Ref<ZelObject> LoadNow(std::string_view path, const AssetKind& kind);
    // The name by which the asset can be loaded again; empty: it has none.
    static std::string NameOf(const ZelObject& asset, const AssetKind& kind);

    static void LoadFrom(
        const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind, const Ref<Answer>& answer);
    static Ref<ZelObject> LoadNowFrom(const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind);
    // Makes an asset of bytes that came another way. The name is for messages.
    static void Decode(std::string_view name, std::string bytes, const AssetKind& kind, const Ref<Answer>& answer);

    // Keeps assets of the built-in set that nobody uses, the last requested ones, as long as they and those in use take
    // no more than so many bytes. At first none are kept.
    static void KeepUnused(size_t bytes);

    static std::vector<LoadedAsset> ListLoaded(const AssetKind& kind);  // assets that are in use

    // The name of the asset that a kind's `Finish` is making, for its messages.
    static std::string_view NameOfFinished();

private:
    static std::string FindFile(std::string_view path, const AssetKind& kind);
};

}  // namespace qd
