// How things on the maps look, and the effects that they show in each state.
#pragma once
#include "Game/Data/StatusFxParams.h"
#include "Lib/Engine/Graphics/VisualParams.h"

namespace qd {

// An effect of an object in one state, and where it stands.
struct FxPlacementParams {
    DESCRIBED_RECORD(FxPlacementParams)
    enum class ViewFlag { All, SectorOnly, PlanetOnly };
    FIELD(std::string, State);        // "default": every one
    FIELD(std::string, ActionState);  // of a building
    FIELD(std::string, Skin);         // empty: all
    FIELD(std::string, Fx);
    FIELD(std::string, Slot);
    FIELD(Vector2, Offset);
    FIELD(Vector2, Dimension);
    FIELD(float, Angle) = 0;            // degrees; none: it has no direction of its own
    FIELD(bool, DynamicScale) = false;  // as large as its object is shown
    FIELD(float, Scale) = 1;            // its intensity
    FIELD(bool, TimeBased) = true;
    FIELD(bool, TimeZeroOnHover) = false;
    FIELD(bool, UseAoESize) = false;
    FIELD(ViewFlag, DisplayInView) = ViewFlag::All;
    FIELD(bool, OverrideLocalSpaceFX) = false;  // where the object is seen, in its parent's place or not
    FIELD(bool, ForceUseLocalSpaceFX) = false;
    FIELD(bool, UtilisePlanetTextOffset) = false;  // where a planet's owner is named
    DESCRIBED_END
    bool HasAngle() const { return Angle > 0.01f || Angle < -0.01f; }
    Vector2 Direction() const;  // zero without an angle
};

// Lets a template carry placements for others.
class FxCollectionParams : public ZelBehaviour {
    DESCRIBED(FxCollectionParams, ZelBehaviour)
public:
    FIELD(std::vector<FxPlacementParams>, FxPlacements);
    DESCRIBED_END
};

class MetaObjectParams : public VisualParams {
    DESCRIBED(MetaObjectParams, VisualParams)
public:
    // Of its picture when that is farthest away, in units of the interface.
    FIELD(float, ScreenSize) = 64;
    FIELD(std::string, StaticUrl);  // a picture with texts beside it
    FIELD(float, StaticUrlZoomCutOff) = 99999;
    FIELD(bool, StaticUrlTextScreenSize) = true;          // it stays as large on the screen
    FIELD(TemplateRef, InheritedFxPlacements);            // a template with a collection
    FIELD(std::vector<FxPlacementParams>, FxPlacements);  // once loaded, with those of the collection
    FIELD(TextParamsData, GameText);                      // the name
    FIELD(TextParamsData, TimerText);
    FIELD(TemplateRef, MetaStatusFXParams);  // a template with `MetaStatusFxParams`
    DESCRIBED_END

    void OnInit() override;
    // Those of the collection alone.
    const FxCollectionParams* SpecialFxPlacements() const { return mSpecialFxPlacements.Get(); }
    const MetaStatusFxParams* StatusFx() const { return mStatusFx.Get(); }
private:
    Ref<const FxCollectionParams> mSpecialFxPlacements;
    Ref<const MetaStatusFxParams> mStatusFx;
    bool mHasInherited = false;
};

class MetaFleetParams : public MetaObjectParams {
    DESCRIBED(MetaFleetParams, MetaObjectParams)
public:
    FIELD(float, VisualScale) = 1;
    DESCRIBED_END
};

class MetaPlanetParams : public MetaObjectParams {
    DESCRIBED(MetaPlanetParams, MetaObjectParams)
public:
    struct PlanetRenderData {
        DESCRIBED_RECORD(PlanetRenderData)
        FIELD(std::string, Name);  // the planet that it is for
        FIELD(float, SizeSectorView) = 30;
        FIELD(float, SizePlanetView) = 40;
        FIELD(float, RotationSpeed) = 5;
        DESCRIBED_END
    };
    FIELD(TextParamsData, OwnerText);   // none when its text is empty
    FIELD(std::string, OwnerVIPLevel);  // where the object's node has it
    FIELD(std::vector<PlanetRenderData>, PlanetData);
    DESCRIBED_END
};

class MetaStarParams : public MetaPlanetParams {
    DESCRIBED(MetaStarParams, MetaPlanetParams)
public:
    struct StarAnimationParameters {
        DESCRIBED_RECORD(StarAnimationParameters)
        FIELD(std::string, Name);
        FIELD(float, ScaleModifier) = 1;
        FIELD(bool, EnableRandomAnimation) = false;
        FIELD(float, FlareAnimationSpeed) = 1;
        FIELD(float, AnimationAdjustmentDuration) = 0;
        FIELD(Vector2, MinMaxAdjustmentTime);
        FIELD(Vector4, MinimumTextureScrollSpeed);
        FIELD(Vector4, MaximumTextureScrollSpeed);
        DESCRIBED_END
    };
    struct StarSurroundsEffects {
        DESCRIBED_RECORD(StarSurroundsEffects)
        FIELD(std::string, Name);
        FIELD(std::string, EffectName);
        FIELD(bool, ForceRenderingOutsideFrustum) = false;
        DESCRIBED_END
    };
    FIELD(std::vector<StarAnimationParameters>, StarAnimationParams);
    FIELD(std::vector<StarSurroundsEffects>, StarSurroundings);
    DESCRIBED_END
};

// The planet below the player's base.
class BasePlanetParams : public VisualParams {
    DESCRIBED(BasePlanetParams, VisualParams)
public:
    struct PlanetRenderData {
        DESCRIBED_RECORD(PlanetRenderData)
        FIELD(std::string, Name);
        FIELD(std::string, LensFlareFx);  // an effect; none when it is empty
        DESCRIBED_END
    };
    FIELD(std::vector<PlanetRenderData>, PlanetData);
    DESCRIBED_END
};

// A building of a base.
class ModuleParams : public VisualParams {
    DESCRIBED(ModuleParams, VisualParams)
public:
    FIELD(float, VisualScale) = 0;
    FIELD(float, ShieldOffsetY) = 0;
    FIELD(float, ShieldScale) = 1;
    FIELD(std::vector<FxPlacementParams>, FxPlacements);  // by `ActionState`
    FIELD(TemplateRef, ModuleStateFxParams);              // a template with `ModuleStatusFxParams`
    FIELD(Color32, Lamps) = { 110, 200, 255 };            // whose light falls on the ground around it
    DESCRIBED_END
    const FxPlacementParams* GetFxPlacementWithName(std::string_view name) const;
};

// Where the ships of a fleet stand.
class FleetFormationParams : public ParamsBase {
    DESCRIBED(FleetFormationParams, ParamsBase)
public:
    struct Formation {
        DESCRIBED_RECORD(Formation)
        FIELD(std::string, Name);
        FIELD(bool, IsAttack) = false;
        FIELD(bool, AlignToX) = false;
        FIELD(float, ScaleRange) = -1;
        FIELD(std::vector<Vector2>, Positions);          // one a ship
        FIELD(std::vector<Vector2>, OverridePositions);  // for dialogs, if there are any
        DESCRIBED_END
    };
    FIELD(std::vector<Formation>, Formations);
    DESCRIBED_END
};

// The ring that shows how far a building of a base shoots.
struct ModuleFireArcParams {
    DESCRIBED_RECORD(ModuleFireArcParams)
    struct Item {
        DESCRIBED_RECORD(Item)
        FIELD(std::string, Url);  // a picture of an atlas
        FIELD(float, Width) = 1;
        FIELD(Color32, Color) = { 255, 255, 255 };
        DESCRIBED_END
    };
    FIELD(std::string, Name);
    FIELD(float, Width) = 150;
    FIELD(Item, Cap);  // at its edges
    FIELD(Item, Fill);
    DESCRIBED_END
};
class ModuleFireArcsParams : public ParamsBase {
    DESCRIBED(ModuleFireArcsParams, ParamsBase)
public:
    FIELD(std::vector<ModuleFireArcParams>, FireArcs);
    DESCRIBED_END
};

}  // namespace qd
