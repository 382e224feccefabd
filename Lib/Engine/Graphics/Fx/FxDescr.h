#pragma once
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"

namespace qd {

class FxSpriteAtlasInstance;
class FxTrailAtlasInstance;
class GfxTextureAtlas;
class GfxViewport;

// What is needed to show an event of an effect in the current view: its batches and frames.
struct FxEvent {
    // A part of the texture.
    struct Frame {
        float Left, Top, Right, Bottom;
    };
    enum class State { NEW, LOADING, READY, BROKEN };

    explicit FxEvent(const FxObjectEventParams& params) : Params(&params) {}
    State Prepare();  // NEW: the current view has no viewport for it. BROKEN: was logged once
    bool ShowsPicture() const;
    float ScaleSpread() const { return Params->SpriteData.ScaleRange - Params->SpriteData.ScaleRangeStart; }

    const FxObjectEventParams* Params;
    State Is = State::NEW;
    bool IsShield = false;  // only shown if the target has a shield
    float LifeTime = 0;
    std::vector<Frame> Frames;
    int MinTriggerIndex = 0, MaxTriggerIndex = 0;  // the keyframes with the smallest and the largest number
    struct Layer {
        Ref<FxSpriteAtlasInstance> Sprites, CrowdSprites;
        Ref<FxTrailAtlasInstance> Trails, CrowdTrails;
    };
    Layer Layers[2];  // the second layer is used for effects on ships

private:
    bool PrepareSprite(const Ref<GfxTextureAtlas>& atlas);
    bool PrepareTrail(const Ref<GfxTextureAtlas>& atlas);
};

// The record of an effect, and what is needed to show it in the current view. All effects with the same name share this
// object.
class FxDescr : public ZelObject {
public:
    explicit FxDescr(const RealtimeParameters<FxParams>& record);
    const FxObjectDescrParams& Params() const { return mRecord.Data()->Params; }
    std::vector<FxEvent> Events, WorldEvents;  // these lists never change, since sprites have pointers into them
private:
    const RealtimeParameters<FxParams> mRecord;
};

}  // namespace qd
