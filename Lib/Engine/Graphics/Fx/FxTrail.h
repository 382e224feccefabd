#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class FxObject;
struct FxEvent;

// All trails that a viewport shows of one atlas. They are quads that the graphics device fades by the time at which
// they were written, so a frame costs as much as is added. Places of those that nobody sees any more are used again.
class FxTrailAtlasInstance : public GfxInstanceBase {
public:
    static constexpr float MaxLifeTime = 3;  // seconds
    static FxTrailAtlasInstance& Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);
    FxTrailAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);

    struct Edge {
        Vector3 Position, Direction;
        float Width, Intensity;
    };
    // A new quad, which begins and ends there, and fades in so many seconds.
    size_t AllocQuad(const Edge& edge, const FxEvent& look, float lifeTime);
    void SetQuad(size_t quad, const Edge& edge);  // moves the quad's far end
    size_t QuadCount() const { return mEnds.size(); }

private:
    struct TrailVertex {
        Vector3 Position;
        Vector2 Written;  // when, and how bright
        // the edge's v, the picture's u from the head to the end, its lifetime
        Vector4 Look;
        static constexpr VertexPart PARTS[] = {
            {VertexChannel::POSITION, 3}, {VertexChannel::UV, 2}, {VertexChannel::TANGENT, 4}};
    };
    void Update(const GfxFrame& frame) override;
    void WriteEdge(TrailVertex* corners, const Edge& edge) const;
    void Grow();

    const Ref<GfxTextureAtlas> mTextureAtlas;
    const Vector3 mViewDir;    // to the camera
    std::vector<float> mEnds;  // when nobody sees each quad any more
    size_t mNext = 0;
    float mLastEnd = 0;
};

// What an effect leaves behind as it flies.
class FxTrail {
public:
    void Init(const FxEvent& event, const FxObject& owner);
    void Reset();
    void Restart(const FxObject& owner);           // from where it is now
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
