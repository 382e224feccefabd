#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/GfxPrimitive.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Joins several models into one mesh with one material, as very large ships need it. Main thread.
class GfxMeshBuilder : public Disposable {
public:
    GfxMeshBuilder(std::string_view name, Ref<Material> material);
    void Dispose() override;

    class MeshPiece : public Disposable {
    public:
        MeshPiece(GfxMeshBuilder& builder, Ref<SceneObject> model) : mBuilder(&builder), mModel(std::move(model)) {}
        bool Visible() const { return mVisible; }
        void SetVisible(bool value);
        const Matrix4& GetMatrix() const { return mMatrix; }
        void SetMatrix(const Matrix4& value);  // moves its points; its light stays as it was
        void Dispose() override;
    private:
        friend class GfxMeshBuilder;
        WeakRef<GfxMeshBuilder> mBuilder;
        Ref<SceneObject> mModel;  // a template; null when there is none
        bool mVisible = true;
        Matrix4 mMatrix{1};
    };
    // a built-in model; one that is missing is logged and adds nothing
    Ref<MeshPiece> AddMeshPiece(std::string_view meshUrl);
    void RemoveMeshPiece(const MeshPiece& piece);
    bool Update();  // after changes; false when there were none
    GfxPrimitive& Primitive() const { return *mPrimitive; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<GfxMeshBuilder>();
    void Append(const MeshPiece& piece);

    Ref<GfxPrimitive> mPrimitive;
    std::vector<Ref<MeshPiece>> mMeshPieces;
    bool mDirty = false;
    std::vector<ModelVertex> mVertices;
    std::vector<uint32_t> mTriangles;
};

}  // namespace qd
