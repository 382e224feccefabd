/*
 * Draws a beam as one set of strokes for each piece of its way, with effects at its source and at
 * the targets it has reached. `Update` drives it all: it starts a showing when needed, moves the
 * front and the back, places the strokes and then the effects. Strokes are made when a piece is
 * first needed and are only hidden between showings, so that the next shot can use them again.
 */
#include "Game/Visual/DrawnBeam.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

DrawnBeam::DrawnBeam(Ref<const BeamWeaponParams> look) : mLook(std::move(look)) {
    // The lights ask this object for their two ends and their visibility, and count as finished
    // once it is disposed.
    for (const FxLightParams& light : mLook->Lights)
        FxManager::Inst().Lighting.AddLight(PartOf(mLook.Header(), light), this);
}

void DrawnBeam::Dispose() {
    End();
    for (std::vector<Ref<GfxShape>>& strokes : mStrokes) SafeDispose(strokes);
    mStrokes.clear();
    Disposable::Dispose();
}

void DrawnBeam::Begin() {
    // Clears the reached targets of the last showing, so that a new shot counts them again.
    End();
    mFront = mBack = 0;
    mIsSeen = true;
}

void DrawnBeam::End() {
    mIsSeen = false;
    for (const std::vector<Ref<GfxShape>>& strokes : mStrokes)
        for (const Ref<GfxShape>& stroke : strokes) stroke->SetVisible(false);
    for (FxHandle& hit : mHits) hit.End();
    mHits.clear();
    for (FxHandle* fx : {&mSource, &mTrigger, &mBurst}) fx->End();
}

// Moves the beginning of a beam forwards by `units`, away from its weapon.
static void BeginAhead(std::vector<Vector3>& way, float units) {
    const float whole = way.size() > 1 ? distance(way[0], way[1]) : 0;
    // With points 100 apart and 20 units, the beginning moves by a fifth of the way. The limit of
    // 1 keeps it from passing the second point.
    if (whole > 1) way[0] = mix(way[0], way[1], std::min(units / whole, 1.f));
}

float DrawnBeam::WidthFor(const State& state) const {
    // A half strip of 30 with a base width of 40 gives 60 / 40 = 1.5.
    const float strip = 2 * length(state.HalfOfStrip);
    return strip > 0 && mLook->BaseWidth > 0 ? strip / static_cast<float>(mLook->BaseWidth) : 1;
}

size_t DrawnBeam::Update(const std::vector<Vector3>& way, const State& state, float dt) {
    // A back that has left the weapon means that the last shot is still fading, so firing again
    // starts a new one.
    if (state.IsFiring && (!mIsSeen || mBack > 0)) Begin();
    if (!mIsSeen) return 0;
    // `show` only creates an effect where none is set, so the old ones must end before the other
    // kind can appear. The entries stay in the list, so these targets aren't counted twice.
    if (state.IsFiring && std::exchange(mDoesHit, state.Hits) != state.Hits)
        for (FxHandle& hit : mHits) hit.End();
    mWay = way;
    BeginAhead(mWay, mLook->SourceOffset);
    mFront += mLook->SpeedStart * dt;
    if (!state.IsFiring) mBack += mLook->SpeedEnd * dt;
    ShowStrokes(state, dt);
    // Taken after `ShowStrokes`, which may empty the list through `End`. An earlier count could
    // make the subtraction below wrap around.
    const size_t before = mHits.size();
    if (mIsSeen && !mWay.empty()) ShowEffects(state);
    return mHits.size() - before;
}

void DrawnBeam::ShowStrokes(const State& state, float dt) {
    float passed = 0;  // the length of all pieces before the present one
    for (size_t i = 0; i + 1 < mWay.size(); ++i) {
        if (i == mStrokes.size()) mStrokes.push_back(GameFactory::Inst().CreateBeamShapes(mLook));
        const Vector2 from(mWay[i]), to(mWay[i + 1]);
        // Both are shares of this piece. With pieces of 100 and 50, a front at 120 and a back at
        // 30, the first is drawn from 0.3 to 1 and the second from 0 to 0.4.
        const float length = std::max(distance(from, to), 1.f), begin = (mBack - passed) / length,
                    end = (mFront - passed) / length;
        for (size_t k = 0; k < mStrokes[i].size(); ++k) {
            GfxShape& stroke = *mStrokes[i][k];
            const bool isShown = state.IsBurst
                || mLook->Shapes[k].TriggerState != ShapeParams::ShapeTriggerState::BURST;
            stroke.SetVisible(isShown && begin < 1 && end > 0);
            stroke.SetScale(GameFactory::ScaleOfBeams() * WidthFor(state));
            if (mLook->BaseWidth > 0 && state.HalfOfStrip != Vector2())
                stroke.SetOverrideNormal(Normalized(state.HalfOfStrip));
            stroke.SetLine(mix(from, to, std::clamp(begin, 0.f, 1.f)), mix(from, to, std::clamp(end, 0.f, 1.f)));
            stroke.Update(dt);
        }
        passed += length;
    }
    // Hides the pieces that a shorter way no longer has. An empty way is handled apart, as its
    // size minus 1 would wrap around.
    for (size_t i = mWay.empty() ? 0 : mWay.size() - 1; i < mStrokes.size(); ++i)
        for (const Ref<GfxShape>& stroke : mStrokes[i]) stroke->SetVisible(false);
    // A way with fewer than two points has no length, so its showing ends at once.
    if (mBack >= passed) End();
}

void DrawnBeam::ShowEffects(const State& state) {
    const auto show = [size = WidthFor(state)](
                          FxHandle& fx, std::string_view effect, const Vector3& place, bool isShown = true) {
        // Tells the effect that there are similar ones near it. Otherwise the lights of several beams would add up to
        // white.
        constexpr float ONE_OF_MANY = 0.99f;
        if (!isShown) return fx.End();
        if (!fx.IsSet() && !effect.empty())
            fx = FxManager::Inst().CreateFxObject(effect, Vector2(place), FxObject::UseViewport1);
        if (FxObject* found = fx.Get()) {
            found->SetPosition(Vector2(place));
            found->OwnCrowdScale = ONE_OF_MANY;
            found->IntensityMultiplier = size;
        }
    };
    show(mSource, mLook->SourceFx, mWay.front(), mBack <= 0);
    show(mTrigger, mLook->TriggerFx, mWay.front(), mBack <= 0);
    show(mBurst, mLook->BurstActiveFx, mWay.front(), mBack <= 0 && state.IsBurst);
    float passed = 0;
    for (size_t i = 1; i < mWay.size(); ++i) {
        passed += distance(mWay[i - 1], mWay[i]);
        if (mFront < passed) break;
        // Targets are reached in order, so the list grows by one entry at a time and `i - 1` is a
        // valid index.
        if (mHits.size() < i) mHits.emplace_back();
        show(mHits[i - 1], mDoesHit ? mLook->TargetFx : mLook->TargetMissFx, mWay[i]);
    }
}

}  // namespace qd
