#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class FxObject;
struct FxEvent;

// All trails in one viewport that use the same atlas. Trails consist of quads, which the shader makes transparent with
// time. Transparent quads are used again for new parts of trails.
class FxTrailAtlasInstance : public GfxInstanceBase {
public:
    static constexpr float MaxLifeTime = 3;  // in seconds
    static FxTrailAtlasInstance& Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);
    FxTrailAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);

    struct Edge {
        Vector3 Position, Direction;
        float Width, Intensity;
    };
    // Begins a new quad at `edge`, which becomes transparent within `lifeTime` seconds. `SetQuad` moves its other end.
    size_t AllocQuad(const Edge& edge, const FxEvent& look, float lifeTime);
    void SetQuad(size_t quad, const Edge& edge);  // moves one end of the quad, which makes it longer
    size_t QuadCount() const { return mEnds.size(); }

private:
    struct TrailVertex {
        Vector3 Position;
        Vector2 Written;  // the time at which this corner was written, and its brightness
        // - x: the upper or lower edge of the picture in the atlas
        // - y and z: the left and right edge of the picture
        // - w: how many seconds the quad is visible
        Vector4 Look;
        static constexpr VertexPart PARTS[] = {
            {VertexChannel::POSITION, 3}, {VertexChannel::UV, 2}, {VertexChannel::TANGENT, 4}};
    };
    void Update(const GfxFrameInfo& frame) override;
    void WriteEdge(TrailVertex* corners, const Edge& edge) const;
    void Grow();

    const Ref<GfxTextureAtlas> mTextureAtlas;
    const Vector3 mViewDir;    // from the scene to the camera
    std::vector<float> mEnds;  // when each quad will be transparent
    size_t mNext = 0;
    float mLastEnd = 0;
};

class FxTrail {
public:
    void Init(const FxEvent& event, const FxObject& owner);
    void Reset();
    void Restart(const FxObject& owner);  // begins a new trail at the position of `owner`
    void Update(const FxObject& owner, float dt);
    const FxEvent* Event() const { return mEvent; }
private:
    static constexpr size_t NONE = ~size_t(0);
    bool NeedsQuad(const Vector3& way, float lifeTime) const;
    const FxEvent* mEvent = nullptr;
    Ref<FxTrailAtlasInstance> mBatch;
    size_t mQuad = NONE;
    float mIntensityMultiplier = 0, mQuadBegan = 0;
    Vector3 mLastPosition{0}, mLastDirection{0}, mQuadDirection{0};
};

}  // namespace qd
