#pragma once
#include "Game/Data/ShieldParams.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"

namespace qd {

// All energy shields over buildings, as one mesh in one layer. The owner of a shield makes an `Instance`, places it and
// sets its strength. Shields with several looks change from one to the next. Main thread.
class ShieldMesh : public GfxInstanceBase {
public:
    // Returns the shield mesh of the viewport, and creates it if there is none yet.
    static ShieldMesh& Create(Ref<const ShieldsParams> params, GfxViewport& viewport);
    ShieldMesh(Ref<const ShieldsParams> params, GfxViewport& viewport);
    void Dispose() override;

    class Instance : public Disposable {
    public:
        Instance(ShieldMesh& owner, const ShieldTypeParams& type, const Mesh& model);
        void Dispose() override;
        bool Visible() const { return mVisible; }
        void SetVisible(bool value);
        void SetMatrix(const Matrix4& value);
        void SetStrength(float value);  // from 0 to 1: how visible the shield is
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
    // Null if the type is unknown or has no model.
    Ref<Instance> CreateInstance(std::string_view type);
    void SetDynamicTexture(const Ref<Texture>& texture);  // a picture of the objects that the shields cover
    int GetShieldDisplaySegmentId() const { return mSegment; }
    float GetShieldDisplaySegmentProgress() const { return mProgress; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<ShieldMesh>();
    void Update(const GfxFrameInfo& frame) override;
    void Write();
    void Append(const Instance& shield);

    const Ref<const ShieldsParams> mParams;
    std::map<std::string, Ref<Mesh>, std::less<>> mModels;
    std::vector<Instance*> mInstances;
    int mSegment = 0;
    float mProgress = 0;  // how far the shields have changed to the next look, from 0 to 1
    bool mDirty = true;
    std::vector<uint32_t> mTriangles;
};

}  // namespace qd
