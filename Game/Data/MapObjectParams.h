// How things on the maps look, and the effects that they show in each state.
#pragma once
#include "Game/Data/StatusFxParams.h"
#include "Lib/Engine/Graphics/VisualParams.h"

namespace qd {

// An effect that an object shows in one of its states, and the position of that effect.
struct FxPlacementParams {
    DESCRIBED_RECORD(FxPlacementParams)
    enum class ViewFlag { All, SectorOnly, PlanetOnly };
    FIELD(std::string, State);        // "default": in every state
    FIELD(std::string, ActionState);  // the state of a building; other objects don't use it
    FIELD(std::string, Skin);         // empty: with every skin
    FIELD(std::string, Fx);
    FIELD(Vector2, Offset);             // in units in which the screen is 768 high
    FIELD(float, Angle) = 0;            // the direction in degrees; 0: the effect has none
    FIELD(bool, DynamicScale) = false;  // the effect grows with its object when the camera comes nearer
    FIELD(float, Scale) = 1;            // the intensity of the effect
    FIELD(ViewFlag, DisplayInView) = ViewFlag::All;
    DESCRIBED_END
    bool IsFor(std::string_view state, std::string_view skin, ViewFlag view) const;
    bool HasAngle() const { return Angle > 0.01f || Angle < -0.01f; }
    Vector2 Direction() const;  // zero without an angle
};

// Effects and their positions, which other templates can share.
class FxCollectionParams : public ZelBehaviour {
    DESCRIBED(FxCollectionParams, ZelBehaviour)
public:
    FIELD(std::vector<FxPlacementParams>, FxPlacements);
    DESCRIBED_END
};

class MetaObjectParams : public VisualParams {
    DESCRIBED(MetaObjectParams, VisualParams)
public:
    // The size of the object's picture when the camera is farthest away, in units in which the screen is 768 high.
    FIELD(float, ScreenSize) = 64;
    FIELD(TemplateRef, InheritedFxPlacements);  // a template with `FxCollectionParams`
    // after loading, also contains the placements of `InheritedFxPlacements`
    FIELD(std::vector<FxPlacementParams>, FxPlacements);
    // `Text` replaces the object's name, unless it is empty; `AreaOffset` moves the label
    FIELD(TextParamsData, GameText);
    FIELD(TemplateRef, MetaStatusFXParams);  // a template with `MetaStatusFxParams`
    DESCRIBED_END

    void OnInit() override;
    // The template in `InheritedFxPlacements`; null if there is none.
    const FxCollectionParams* SpecialFxPlacements() const { return mSpecialFxPlacements.Get(); }
    const MetaStatusFxParams* StatusFx() const { return mStatusFx.Get(); }
private:
    Ref<const FxCollectionParams> mSpecialFxPlacements;
    Ref<const MetaStatusFxParams> mStatusFx;
    bool mHasInherited = false;
};

// How a building of a base looks.
class ModuleParams : public VisualParams {
    DESCRIBED(ModuleParams, VisualParams)
public:
    FIELD(float, ShieldOffsetY) = 0;
    FIELD(float, ShieldScale) = 1;
    FIELD(std::vector<FxPlacementParams>, FxPlacements);  // chosen by their `ActionState`
    FIELD(TemplateRef, ModuleStateFxParams);              // a template with `ModuleStatusFxParams`
    // the colour of the building's lamps, which also light the ground around it
    FIELD(Color32, Lamps) = { 110, 200, 255 };
    DESCRIBED_END
    const FxPlacementParams* GetFxPlacementWithName(std::string_view name) const;
};

// The positions in which the ships of a fleet fly.
class FleetFormationParams : public ParamsBase {
    DESCRIBED(FleetFormationParams, ParamsBase)
public:
    struct Formation {
        DESCRIBED_RECORD(Formation)
        FIELD(std::string, Name);
        FIELD(std::vector<Vector2>, Positions);
        FIELD(std::vector<Vector2>, OverridePositions);  // if there are any, dialogs use these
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
    FIELD(Item, Cap);  // the strip at the ring's edges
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
