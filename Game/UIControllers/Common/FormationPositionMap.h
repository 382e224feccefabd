#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A small map of the ships' places in a formation. Its path in the data tree leads to the formation, or to an object
// that names the formation's type.
class FormationPositionMap : public ContextBindComponent {
    DESCRIBED(FormationPositionMap, ContextBindComponent)
public:
    FIELD(std::string, m_Type) = "type";  // the key of the formation's type, which is an id such as "FRM_LINE"
    FIELD(TemplateRef, m_Icon);
    FIELD(int, m_DefaultIconSize) = 30;
    FIELD(bool, m_ShowIndex) = false;
    // The key of the list with the fleet's ships, such as "slots". If empty, the places are shown without ships.
    FIELD(std::string, m_Ships);
    DESCRIBED_END

    // Where the icons are, measured from the middle of the map. `IconSize` is the wanted size, or less if there is too
    // little room.
    struct Layout {
        int IconSize = 0;
        std::vector<Vector2> Places;
    };
    static Layout Fit(const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize);
    // Like `Fit`, but the formation is seen as in a battle, at an angle from above.
    static Layout FitAsInBattle(const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize);
    static const FleetFormationParams::Formation* Find(std::string_view type);  // returns null if the type is unknown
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
