/*
 * Draws the bands behind flying effects as chains of quads. An `FxTrail` follows its owner: in
 * each update it either stretches its last quad to the new position or asks the batch for another
 * one. The batch keeps the quads of many trails in one mesh and uses a quad again when its time is
 * over. Corners store when they were written, and the material gets the current time, so old quads
 * needn't be rewritten.
 */
#include "Lib/Engine/Graphics/Fx/FxTrail.h"
#include "Lib/Engine/Graphics/Fx/FxDescr.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// ---- FxTrailAtlasInstance ----

static Ref<Material> MakeTrailLook(AlphaBlend blend) {
    Ref<Material> look = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/FxTrail")->Clone();
    SetMaterialAlphaBlendMode(*look, blend);
    return look;
}

static Vector3 DirectionToCamera(const GfxViewport& viewport) {
    const Camera* camera = viewport.RenderAction().GetCamera();
    return camera ? -camera->Object().Forward() : -AXIS_Z;
}

FxTrailAtlasInstance& FxTrailAtlasInstance::Of(
    GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend) {
    return viewport.FindOrMake<FxTrailAtlasInstance>(GfxBatchKind::FxTrail, BatchKeyOf(atlas->Name(), blend),
        [&] { return New<FxTrailAtlasInstance>(viewport, atlas, blend); });
}

// The view direction is read once, here. All edges of this batch are turned towards it, even if
// the camera rotates later.
FxTrailAtlasInstance::FxTrailAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend)
    : GfxInstanceBase(viewport, "FxTrail " + BatchKeyOf(atlas->Name(), blend), MakeTrailLook(blend)),
      mTextureAtlas(atlas), mViewDir(DirectionToCamera(viewport)) {}

// Doubles the number of quads, from 0 to 32, then 64 and so on. `mNext` moves to the first new
// quad, while the old ones may still be visible. The new end times are 0, which marks these quads
// as free.
void FxTrailAtlasInstance::Grow() {
    constexpr size_t FIRST_QUADS = 32;
    mNext = mEnds.size();
    mEnds.resize(std::max(mNext * 2, FIRST_QUADS));
    Mesh& mesh = GetMesh();
    const std::span<TrailVertex> memory = mesh.Reserve<TrailVertex>(mEnds.size() * 4);
    // The vertex count below includes quads that aren't in use yet, so their corners must not hold
    // leftover data.
    std::fill(memory.begin() + static_cast<std::ptrdiff_t>(mNext * 4),
        memory.begin() + static_cast<std::ptrdiff_t>(mEnds.size() * 4), TrailVertex{});
    mesh.SetShape(MeshShape::QUADS);
    mesh.SetVertexCount(mEnds.size() * 4);
}

// Gives out quads in a ring. Only the next quad is examined: if its time isn't over, the mesh
// grows instead of searching for a free one. After `Update` has emptied the batch, `mNext` goes
// back to 0 here and `Grow` begins again.
size_t FxTrailAtlasInstance::AllocQuad(const Edge& edge, const FxEvent& look, float lifeTime) {
    if (mNext >= mEnds.size()) mNext = 0;
    if (mEnds.empty() || FxManager::Time < mEnds[mNext]) Grow();
    const size_t quad = mNext++;
    const std::span<TrailVertex> corners = GetMesh().Change<TrailVertex>(quad * 4, 4);
    const FxEvent::Frame& frame = look.Frames[0];
    for (size_t i = 0; i < corners.size(); ++i)
        corners[i].Look = {i % 2 ? frame.Bottom : frame.Top, frame.Left, frame.Right, lifeTime};
    // Both ends start at the same edge, so the quad has no length until `SetQuad` moves corners 2
    // and 3.
    WriteEdge(&corners[0], edge);
    WriteEdge(&corners[2], edge);
    mLastEnd = mEnds[quad] = FxManager::Time + lifeTime;
    return quad;
}

void FxTrailAtlasInstance::SetQuad(size_t quad, const Edge& edge) {
    TrailVertex* corners = &GetMesh().Change<TrailVertex>(quad * 4 + 2, 2)[0];
    WriteEdge(corners, edge);
    // `Look.w` is the lifetime that `AllocQuad` stored in the corners. Each stretch lets it count
    // from now again, so a quad in use isn't given to another trail.
    mLastEnd = mEnds[quad] = FxManager::Time + corners->Look.w;
}

void FxTrailAtlasInstance::WriteEdge(TrailVertex* corners, const Edge& edge) const {
    // The side is perpendicular to both the flight and the view, so the band faces the camera. For
    // direction (1, 0, 0), view (0, 0, -1) and width 2, it is (0, 2, 0), which makes the band 4
    // units wide.
    const Vector3 side = Normalized(cross(edge.Direction, mViewDir)) * edge.Width;
    corners[0].Position = edge.Position + side;
    corners[1].Position = edge.Position - side;
    corners[0].Written = corners[1].Written = {FxManager::Time, edge.Intensity};
}

void FxTrailAtlasInstance::Update(const GfxFrameInfo&) {
    static const Property MAIN_TEXTURE = "_MainTex", CURRENT_TIME = "_CurrentTime";
    // `mLastEnd` belongs to the quad written last, which may have a shorter life than others.
    // Adding `MaxLifeTime` also covers those written earlier with a longer one.
    if (!mEnds.empty() && FxManager::Time > mLastEnd + MaxLifeTime) {  // all quads have become transparent
        mEnds.clear();
        GetMesh().SetVertexCount(0);
    }
    ShowTexture(MAIN_TEXTURE, mTextureAtlas->GetTexture());
    Look().Set(CURRENT_TIME, FxManager::Time);
}

// ---- FxTrail ----

void FxTrail::Init(const FxEvent& event, const FxObject& owner) {
    mEvent = &event;
    const FxEvent::Layer& layer = event.Layers[owner.Flags & FxObject::UseViewport1 ? 1 : 0];
    // Chosen once, at the start: the trail stays in this batch even if the number of effects
    // changes later.
    mBatch = owner.CrowdScale() < 1 ? layer.CrowdTrails : layer.Trails;
    mIntensityMultiplier = 0;
    Restart(owner);
}

void FxTrail::Reset() { *this = {}; }

void FxTrail::Restart(const FxObject& owner) {
    // Makes the next update begin a new quad at the current position, so no band is drawn across a
    // jump. The fade-in isn't repeated.
    mQuad = NONE;
    mLastPosition = {owner.Pos, owner.PosZ};
    mLastDirection = {owner.Dir, 0};
}

// Whether the trail needs a new quad. While the effect flies straight or doesn't move, the last quad becomes longer
// instead.
bool FxTrail::NeedsQuad(const Vector3& way, float lifeTime) const {
    // When a new quad begins:
    // - `SHORTEST`: not before the last quad has been used for this many seconds
    // - `LONGEST`: at the latest when the last quad has been used for this fraction of `lifeTime`
    // - `BENT`: when the effect has turned by about two degrees, of which this is the cosine
    constexpr float SHORTEST = 0.01f, LONGEST = 0.12f, BENT = 0.9995f;
    if (mQuad == NONE || mBatch->QuadCount() <= mQuad) return true;
    const float age = FxManager::Time - mQuadBegan;
    if (!FxManager::ShouldCreateNewTrailQuad || age < SHORTEST) return false;
    // The turn is measured from the direction at the quad's beginning, so small turns add up. With
    // a `lifeTime` of 1 second, a new quad begins after 0.12 seconds even without a turn.
    return age > lifeTime * LONGEST || (way != Vector3(0) && dot(Normalized(way), mQuadDirection) < BENT);
}

void FxTrail::Update(const FxObject& owner, float dt) {
    // the length of the trail if there are very many effects, as a fraction of its normal length
    constexpr float SHORTEST = 0.35f;
    if (!mBatch || mBatch->IsDisposed()) return;
    // While hidden, the start moves along with the effect, so the trail later begins where the
    // effect reappears.
    if (!owner.IsVisible()) return Restart(owner);
    const FxObjectEventTrailParams& params = mEvent->Params->TrailData;
    mIntensityMultiplier = std::min(1.0f, mIntensityMultiplier + params.FadeInTimeSpeed * dt);
    const float intensity = owner.Intensity * mIntensityMultiplier;
    const Vector3 position(owner.Pos, owner.PosZ), way = position - mLastPosition;
    const float lifeTime = FxTrailAtlasInstance::MaxLifeTime * std::max(owner.CrowdScale(), SHORTEST);
    if (NeedsQuad(way, lifeTime)) {
        mQuadBegan = FxManager::Time;
        mQuadDirection = Normalized(way);
        // Begins with the position and direction of the previous update, where the last quad
        // ended, so the two join without a gap.
        mQuad = mBatch->AllocQuad({mLastPosition, mLastDirection, params.Width, intensity}, *mEvent, lifeTime);
    }
    // Also needed right after `AllocQuad`, whose quad has no length yet.
    mBatch->SetQuad(mQuad, {position, way, params.Width, intensity});
    mLastPosition = position;
    mLastDirection = way;
}

}  // namespace qd
