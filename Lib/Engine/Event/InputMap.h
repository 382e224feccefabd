#pragma once
#include "Lib/Engine/Event/ActionType.h"
#include "Lib/Engine/Event/InputType.h"
#include "Platform/Base/Event.h"
#include <span>

namespace qd {

// An action, and the codes that must all be in the input log to trigger it. Unused places are 0.
struct KeyMap {
    ACTION_TYPE Action;
    InputCode Keys[2];
};

enum class Scheme { None, Web_Mobile, Web_FB, Web_RTS, Mobile_Drag, Mobile_Tap, Mobile_Hyrbid };

// Which input means which action. What comes first in the list is offered first.
struct ControlScheme {
    Scheme Id = Scheme::None;
    struct ContextData {  // names of the gestures for hints, which are written into the data tree
        std::string_view StrafeText, MoveText, ToStrafeText, AttackText, PlatformClickText;
    } Context;
    std::span<const KeyMap> KeyMaps;
};

// The control schemes of this device, and which of them the player uses. Main thread.
class InputMap {
public:
    static const ControlScheme& GetCurrentScheme();
    static int CurrentSchemeIndex() { return mCurrentSchemeIndex; }
    static void SetCurrentSchemeIndex(int index);
    static std::span<const ControlScheme> ControlSchemes() { return mSchemes; }
    // empty if this device doesn't have the scheme
    static const ControlScheme& GetSchemeFromId(Scheme id);
    static void SetSchemeFromId(Scheme id);  // does nothing if this device doesn't have the scheme
    inline static Event<const ControlScheme&> OnSchemeChanged;
protected:
    inline static std::span<const ControlScheme> mSchemes;
    inline static int mCurrentSchemeIndex = 0;
};

enum class Pointing { FINGERS, MOUSE };

// The schemes of this game.
class GameInputMap : public InputMap {
public:
    static void Init(Pointing pointing);
    static bool IsZoomCommand(ACTION_TYPE action) {
        return action >= ACTION_TYPE::Zoom && action <= ACTION_TYPE::ZoomMaxSecondary;
    }
    // The name under which a choice is saved: "fb", "mTap". Unknown schemes give an empty name, unknown names give
    // `None`.
    static std::string_view SchemeToSettingName(Scheme scheme);
    static Scheme SettingStringToScheme(std::string_view name);
};

}  // namespace qd
