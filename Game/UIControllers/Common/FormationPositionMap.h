#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A small map of the places that ships have in a formation, with numbers if wanted. Its place in the data tree is the
// formation, or an object that names the formation's type.
class FormationPositionMap : public ContextBindComponent {
    DESCRIBED(FormationPositionMap, ContextBindComponent)
public:
    FIELD(std::string, m_Type) = "type";  // the key of the formation's type, such as "FRM_LINE"
    FIELD(TemplateRef, m_Icon);           // a template with a sprite and a label below it
    FIELD(int, m_DefaultIconSize) = 30;
    FIELD(bool, m_ShowIndex) = false;
    // The key of the places with the fleet's ships, such as "slots". If empty, the places are shown without ships.
    FIELD(std::string, m_Ships);
    DESCRIBED_END

    // The positions of the icons around the middle of the map, and their size. `IconSize` is at most the wanted size,
    // and smaller if there is too little room.
    struct Layout {
        int IconSize = 0;
        std::vector<Vector2> Places;
    };
    static Layout Fit(const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize);
    // The same, but as in a battle: seen at an angle from above, with the ships flying to the lower right.
    static Layout FitAsInBattle(const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize);
    static const FleetFormationParams::Formation* Find(std::string_view type);  // null if the type is unknown
protected:
    void OnCreated() override;
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<FormationPositionMap>();
    void FitAgain();

    std::string mBindString;
    bool mIsShown = false;
};

}  // namespace qd
