#pragma once
#include "Lib/Engine/Event/ActionType.h"
#include "Lib/Engine/Event/InputType.h"
#include "Platform/Base/Event.h"
#include <span>

namespace qd {

// An action, and the input that triggers it: one or two codes, such as those of the shift key and a click. Unused
// codes are 0.
struct KeyMap {
    ACTION_TYPE Action;
    InputCode Keys[2];
};

enum class Scheme { None, Web_Mobile, Web_FB, Web_RTS, Mobile_Drag, Mobile_Tap, Mobile_Hyrbid };

// Defines which input triggers which action. If the same input fits several actions, they are tried in the order of the
// list, until an object handles one of them.
struct ControlScheme {
    Scheme Id = Scheme::None;
    struct ContextData {  // the names of gestures, which hints for the player show
        std::string_view StrafeText, MoveText, ToStrafeText, AttackText, PlatformClickText;
    } Context;
    std::span<const KeyMap> KeyMaps;
};

// The control schemes of this device, and the one that the player has chosen. Main thread.
class InputMap {
public:
    static const ControlScheme& GetCurrentScheme();
    static int CurrentSchemeIndex() { return mCurrentSchemeIndex; }
    static void SetCurrentSchemeIndex(int index);
    static std::span<const ControlScheme> ControlSchemes() { return mSchemes; }
    // An empty scheme if this device doesn't have it.
    static const ControlScheme& GetSchemeFromId(Scheme id);
    static void SetSchemeFromId(Scheme id);  // does nothing if this device doesn't have the scheme
    inline static Event<const ControlScheme&> OnSchemeChanged;
protected:
    inline static std::span<const ControlScheme> mSchemes;
    inline static int mCurrentSchemeIndex = 0;
};

enum class Pointing { FINGERS, MOUSE };

class GameInputMap : public InputMap {
public:
    static void Init(Pointing pointing);
    static bool IsZoomCommand(ACTION_TYPE action) {
        return action >= ACTION_TYPE::Zoom && action <= ACTION_TYPE::ZoomMaxSecondary;
    }
    // The names under which the player's choice is saved, such as "fb" and "mTap". An unknown scheme gives an empty
    // name, and an unknown name gives `None`.
    static std::string_view SchemeToSettingName(Scheme scheme);
    static Scheme SettingStringToScheme(std::string_view name);
};

}  // namespace qd
