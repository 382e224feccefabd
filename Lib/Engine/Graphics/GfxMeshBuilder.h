#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Material.h"

namespace qd {

class SceneObject;

// Merges several models into one mesh with one material, for objects that are too large to be delivered as one model.
// Main thread.
class GfxMeshBuilder : public Disposable {
public:
    using BuiltCall = CallWith<Ref<ZelObject>>;
    explicit GfxMeshBuilder(Ref<Material> look) : mLook(std::move(look)) {}
    void AddMeshPiece(std::string_view url) { mUrls.emplace_back(url); }  // a model's address
    // Calls `onBuilt` once, with a template like those of models, as soon as all pieces have loaded. Pieces that can't
    // be loaded are left out. If none can be loaded, `onBuilt` gets null.
    void Update(Ref<BuiltCall> onBuilt);

    // Merges models that have loaded already. Null entries are ignored.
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
