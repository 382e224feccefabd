#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Material.h"

namespace qd {

class SceneObject;

// Combines several models into one mesh with one material, as some objects are so large that their model is split into
// several files. Main thread.
class GfxMeshBuilder : public Disposable {
public:
    using BuiltCall = CallWith<Ref<ZelObject>>;
    explicit GfxMeshBuilder(Ref<Material> look) : mLook(std::move(look)) {}
    void AddMeshPiece(std::string_view url) { mUrls.emplace_back(url); }
    // Loads all pieces, and calls `onBuilt` once with the result, which has the same form as a model from a single
    // file. Pieces that can't be loaded are left out. If all are missing, `onBuilt` receives null.
    void Update(Ref<BuiltCall> onBuilt);

    // Null entries are ignored.
    static Ref<SceneObject> Merge(std::span<const Ref<ZelObject>> models, const Ref<Material>& look);

private:
    static constexpr Logger log = Log::GetLoggerForClass<GfxMeshBuilder>();
    void OnPieceLoaded(Ref<ZelObject> model, size_t piece);
    void OnPieceFailed(std::string_view url);
    void EndPiece();

    const Ref<Material> mLook;
    std::vector<std::string> mUrls;
    std::vector<Ref<ZelObject>> mModels;  // in the order of `mUrls`
    size_t mAwaited = 0;
    Ref<BuiltCall> mOnBuilt;
};

}  // namespace qd
