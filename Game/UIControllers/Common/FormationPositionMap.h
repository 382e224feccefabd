#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A small map of where the ships of a formation fly, with their numbers if it is to show them. Its place in the data
// tree is that of the formation, or of something that says its type.
class FormationPositionMap : public ContextBindComponent {
    DESCRIBED(FormationPositionMap, ContextBindComponent)
public:
    FIELD(std::string, m_Type) = "type";  // where the formation's type is: "FRM_LINE"
    FIELD(TemplateRef, m_Icon);           // with a sprite, and a label below it
    FIELD(int, m_DefaultIconSize) = 30;
    FIELD(bool, m_ShowIndex) = false;
    // The key below which a fleet has its ships by their places, "slots"; empty: only places are shown.
    FIELD(std::string, m_Ships);
    DESCRIBED_END

    // Where the icons stand around the middle of a map, and how large they are: never larger than asked, and smaller
    // where there is no room.
    struct Layout {
        int IconSize = 0;
        std::vector<Vector2> Places;
    };
    static Layout Fit(const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize);
    // The same as a battle shows it: at a slant from above, with the ships' bows to the lower right.
    static Layout FitAsInBattle(const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize);
    static const FleetFormationParams::Formation* Find(std::string_view type);  // null: nobody knows it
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
