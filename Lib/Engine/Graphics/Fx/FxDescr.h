#pragma once
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"

namespace qd {

class FxSpriteAtlasInstance;
class FxTrailAtlasInstance;
class GfxTextureAtlas;
class GfxViewport;

// A step of an effect, such as a flash, prepared for drawing in the current view.
struct FxEvent {
    // A part of the texture.
    struct Frame {
        float Left, Top, Right, Bottom;
    };
    enum class State { NEW, LOADING, READY, BROKEN };

    explicit FxEvent(const FxObjectEventParams& params) : Params(&params) {}
    // Returns `NEW` if the current view has no viewport for this event, and `BROKEN` after an error, which is logged.
    State Prepare();
    bool ShowsPicture() const;
    float ScaleSpread() const { return Params->SpriteData.ScaleRange - Params->SpriteData.ScaleRangeStart; }

    const FxObjectEventParams* Params;
    State Is = State::NEW;
    bool IsShield = false;  // only shown if the target has a shield
    float LifeTime = 0;
    std::vector<Frame> Frames;
    // The indices of the keyframes with the lowest and the highest `TriggerNumber`. Some events choose their keyframe
    // by this number instead of by time.
    int MinTriggerIndex = 0, MaxTriggerIndex = 0;
    struct Layer {
        Ref<FxSpriteAtlasInstance> Sprites, CrowdSprites;
        Ref<FxTrailAtlasInstance> Trails, CrowdTrails;
    };
    Layer Layers[2];  // the second one is for effects on ships

private:
    bool PrepareSprite(const Ref<GfxTextureAtlas>& atlas);
    bool PrepareTrail(const Ref<GfxTextureAtlas>& atlas);
};

// The parameters of an effect, prepared for drawing in the current view. All effects with the same name share them.
class FxDescr : public ZelObject {
public:
    explicit FxDescr(const RealtimeParameters<FxParams>& record);
    const FxObjectDescrParams& Params() const { return mRecord.Data()->Params; }
    // elements are never added or removed, since sprites have pointers to them
    std::vector<FxEvent> Events, WorldEvents;
private:
    const RealtimeParameters<FxParams> mRecord;
};

}  // namespace qd
