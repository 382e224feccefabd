#pragma once
#include "Game/Data/ShieldParams.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"

namespace qd {

// All energy shields over buildings, one mesh in one layer. Whoever has a shield makes an `Instance`, places it and
// says when it is up. Shields with several looks go from one to the next. Main thread.
class ShieldMesh : public GfxInstanceBase {
public:
    // Finds or makes the mesh of this viewport, which owns it.
    static ShieldMesh& Create(Ref<const ShieldsParams> params, GfxViewport& viewport);
    ShieldMesh(Ref<const ShieldsParams> params, GfxViewport& viewport);
    void Dispose() override;

    class Instance : public Disposable {
    public:
        Instance(ShieldMesh& owner, const ShieldTypeParams& type, const Mesh& model);
        void Dispose() override;  // takes it out of the mesh
        bool Visible() const { return mVisible; }
        void SetVisible(bool value);
        void SetMatrix(const Matrix4& value);  // the place of its model
        void SetStrength(float value);         // from 0 to 1: how much of it is seen
        const ShieldTypeParams& Params() const { return mType; }
        bool HasMultipleDisplay() const { return mVisible && mType.display.size() > 1; }
    private:
        friend class ShieldMesh;
        const ShieldTypeParams& mType;
        const Ref<const Mesh> mModel;
        WeakRef<ShieldMesh> mOwner;
        bool mVisible = true;
        float mStrength = 1;
        Matrix4 mMatrix{1};
    };
    // Null for a type that isn't known or has no model, which is logged.
    Ref<Instance> CreateInstance(std::string_view type);
    void SetDynamicTexture(const Ref<Texture>& texture);  // a picture of what the shields cover
    int GetShieldDisplaySegmentId() const { return mSegment; }
    float GetShieldDisplaySegmentProgress() const { return mProgress; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<ShieldMesh>();
    void Update(const GfxFrame& frame) override;
    void Write();
    void Append(const Instance& shield);

    const Ref<const ShieldsParams> mParams;
    std::map<std::string, Ref<Mesh>, std::less<>> mModels;  // by the names in the record
    std::vector<Instance*> mInstances;                      // instances leave this list when they are disposed
    int mSegment = 0;                                       // the number of the present look
    float mProgress = 0;                                    // how far the change to the next look has come, from 0 to 1
    bool mDirty = true;
    std::vector<uint32_t> mTriangles;
};

}  // namespace qd
