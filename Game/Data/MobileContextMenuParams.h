#pragma once
#include "Lib/Engine/GameData/NamedCondition.h"
#include "Lib/Engine/Graphics/EntityParams.h"

namespace qd {

// What the menu beside a building offers, by the building's tag and state.
class MobileContextMenuParams : public ParamsBase {
    DESCRIBED(MobileContextMenuParams, ParamsBase)
public:
    struct UpdateStates {
        DESCRIBED_RECORD(UpdateStates)
        FIELD(std::string, Action);  // what happens to the button while `Cause` is true, such as "hide" or "disable"
        FIELD(NamedCondition, Cause);
        FIELD(std::string, Reason);  // the text that tells the player why
        DESCRIBED_END
    };
    struct DynamicButton {  // the button has the `Action` of the first entry whose `Cause` is true
        DESCRIBED_RECORD(DynamicButton)
        FIELD(std::string, Type);
        FIELD(std::vector<MobileContextMenuParams::UpdateStates>, UpdateStates);
        DESCRIBED_END
    };
    struct InfoStruct {
        DESCRIBED_RECORD(InfoStruct)
        FIELD(std::string, Value);
        FIELD(bool, Dynamic) = false;
        FIELD(std::string, Context);
        FIELD(bool, hideInfoPanelIfValueInvalid) = false;
        DESCRIBED_END
    };
    struct ProcessStruct {
        DESCRIBED_RECORD(ProcessStruct)
        FIELD(std::string, Type);
        FIELD(std::string, Atlas);
        FIELD(std::string, Value);
        FIELD(bool, Dynamic) = false;
        FIELD(std::string, Context);
        DESCRIBED_END
    };
    struct ModuleStateStruct {
        DESCRIBED_RECORD(ModuleStateStruct)
        FIELD(std::string, State);  // one state, or several with blanks between them
        FIELD(std::vector<std::string>, Buttons);
        FIELD(std::vector<DynamicButton>, DynamicButtons);
        FIELD(std::vector<InfoStruct>, Info);
        FIELD(std::vector<ProcessStruct>, Process);
        FIELD(std::vector<std::string>, Panels);
        DESCRIBED_END
    };
    struct ModuleContextStruct {
        DESCRIBED_RECORD(ModuleContextStruct)
        FIELD(std::string, Name);  // one tag, or several
        FIELD(std::string, Title);
        FIELD(std::string, Level);
        FIELD(std::vector<ModuleStateStruct>, States);
        DESCRIBED_END
    };
    struct DisabledStateStruct {
        DESCRIBED_RECORD(DisabledStateStruct)
        FIELD(NamedCondition, State);
        FIELD(std::string, Reason);
        DESCRIBED_END
    };
    struct ButtonStateStruct {
        DESCRIBED_RECORD(ButtonStateStruct)
        FIELD(std::string, ButtonType);
        FIELD(std::vector<DisabledStateStruct>, DisabledStates);
        DESCRIBED_END
    };
    FIELD(std::vector<ModuleContextStruct>, BaseData);
    FIELD(std::vector<ButtonStateStruct>, ButtonStates);
    DESCRIBED_END

    // null if the building has no menu in this state
    const ModuleStateStruct* GetDataForState(std::string_view moduleTag, std::string_view state) const;
    // Both texts may contain placeholders for the building's values.
    struct TitleDetails {
        std::string_view Title, Level;
    };
    TitleDetails GetTitleDetails(std::string_view moduleTag) const;
    const std::vector<ButtonStateStruct>& GetButtonStates() const { return ButtonStates; }
};

}  // namespace qd
