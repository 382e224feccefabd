#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class FxObject;
struct FxEvent;

// All trails that a viewport shows of one atlas, made of quads. The graphics device fades each quad by its age, so in
// each frame only new quads must be written. Quads that have faded are reused.
class FxTrailAtlasInstance : public GfxInstanceBase {
public:
    static constexpr float MaxLifeTime = 3;  // seconds
    static FxTrailAtlasInstance& Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);
    FxTrailAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);

    struct Edge {
        Vector3 Position, Direction;
        float Width, Intensity;
    };
    // Adds a quad that begins and ends at `edge`, and fades within `lifeTime` seconds.
    size_t AllocQuad(const Edge& edge, const FxEvent& look, float lifeTime);
    void SetQuad(size_t quad, const Edge& edge);  // moves the quad's far end
    size_t QuadCount() const { return mEnds.size(); }

private:
    struct TrailVertex {
        Vector3 Position;
        Vector2 Written;  // the time at which it was written, and its brightness
        // v of the edge, u of the picture at the head and at the end of the quad, lifetime
        Vector4 Look;
        static constexpr VertexPart PARTS[] = {
            {VertexChannel::POSITION, 3}, {VertexChannel::UV, 2}, {VertexChannel::TANGENT, 4}};
    };
    void Update(const GfxFrame& frame) override;
    void WriteEdge(TrailVertex* corners, const Edge& edge) const;
    void Grow();

    const Ref<GfxTextureAtlas> mTextureAtlas;
    const Vector3 mViewDir;    // the direction to the camera
    std::vector<float> mEnds;  // when each quad will have faded
    size_t mNext = 0;
    float mLastEnd = 0;
};

// The trail that an effect leaves behind as it flies.
class FxTrail {
public:
    void Init(const FxEvent& event, const FxObject& owner);
    void Reset();
    void Restart(const FxObject& owner);           // begins anew at the present position of `owner`
    void Update(const FxObject& owner, float dt);  // once a frame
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
