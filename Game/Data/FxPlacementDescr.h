/*
 * Describes the placement of an effect as plain values, which Serialize passes on in a fixed
 * order. SetAngle turns an angle in degrees into the direction (DirX, DirY), and AngleSet tells
 * that there is one.
 */
#pragma once
#include "Lib/Core/Data/Serializer.h"
#include "Platform/Math/Vector.h"
#include <cmath>

namespace qd {

// Where and how an effect is shown on an object of a map.
class FxPlacementDescr final : public ISerializable {
public:
    std::string ActionState, State, Fx, Slot;
    float OffsetX = 0, OffsetY = 0, DimensionX = 0, DimensionY = 0;
    bool PlayIntro = true, IsUserSequencerTime = true, AngleSet = false, DynamicScale = false;
    float DirX = 0, DirY = 0, Scale = 1;
    bool TimeBased = true, TimeZeroOnHover = false, UseAoESize = false, OverrideLocalSpaceFX = false,
         ForceUseLocalSpaceFX = false, UtilisePlanetTextOffset = false;

    void SetAngle(float degrees) {  // none is 0
        // So 0 leaves AngleSet as it was, while 360 sets it, with the direction (1, 0).
        if (std::abs(degrees) <= 0.01f) return;
        AngleSet = true;
        DirX = std::cos(glm::radians(degrees));
        DirY = std::sin(glm::radians(degrees));
    }
    void Serialize(Serializer& serializer) override {
        // This order is the stored layout, and differs from that of the declarations. Moving a
        // field changes the format.
        for (std::string* text : {&ActionState, &State, &Fx, &Slot}) serializer.SerializeString(*text);
        serializer.SerializeFields(OffsetX, OffsetY, DimensionX, DimensionY, AngleSet, DirX, DirY, Scale, TimeBased,
            DynamicScale, TimeZeroOnHover, UseAoESize, OverrideLocalSpaceFX, ForceUseLocalSpaceFX,
            UtilisePlanetTextOffset, PlayIntro, IsUserSequencerTime);
    }
};

}  // namespace qd
