#pragma once
#include "Lib/Engine/Graphics/GfxKeyframer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

class SkinnedMeshRenderer;

struct SingleHudParams {
    DESCRIBED_RECORD(SingleHudParams)
    FIELD(std::string, Name);
    FIELD(std::string, Mesh);             // the template "MESH_template"
    FIELD(std::string, AnimationActive);  // a set of keyframes
    FIELD(float, Scale) = 1;
    FIELD(std::string, ViewportName);
    DESCRIBED_END
};

// A model as a part of the heads-up display. Its parts move, and its colours change, with the camera. Its view gives
// its root to a viewport and updates it once a frame. Main thread.
class HudMesh : public Disposable, public IKeyframeTarget {
public:
    explicit HudMesh(const SingleHudParams& params);  // without a root when there is no such model
    void Dispose() override;
    void Update(const KeyframeInterpolators& inputs);  // of its view
    void ApplyKeyframerResult(const GfxKeyframeTarget& target, const KeyframeResult& result) override;
    SceneObject* GetBoneByName(std::string_view name) const;  // null when there is none
    SceneObject* Root() const { return mRoot.Get(); }
    const std::string& Name() const { return mName; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<HudMesh>();
    static constexpr size_t COLORS = 32, MAX_BONES = 30;
    void FindParts();
    const std::string mName;
    const GfxKeyframer mKeyframer;
    WeakRef<SceneObject> mRoot;
    std::map<std::string, WeakRef<SceneObject>, std::less<>> mTargets;  // all but the skin
    WeakRef<SkinnedMeshRenderer> mSkin;
    std::array<Color, COLORS> mColors;
    // a row for each bone
    const Ref<PixelTexture> mColorsTexture = New<PixelTexture>(1, static_cast<int>(COLORS));
    float mEdgeDockMultiplier = 1;  // how much wider than 4:3 the screen is
};

}  // namespace qd
