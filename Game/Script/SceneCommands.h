#pragma once
#include "Lib/Core/Math/Easing.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"
#include "Lib/Engine/Script/ScriptWait.h"

namespace qd {

class LoadingScreen;

// Commands for the camera, for changes of view behind the loading screen, and for the battle of a lesson.
class SceneCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
    using Curve = Easing::EaseFuncType;
public:
    ScriptCommands GetCommands() const override;
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<SceneCommands>();
    void SetCameraZoom(float zoom);
    void ZoomCameraTo(float zoom, float seconds, Curve curve);
    void FocusCameraPosition(float x, float y, float seconds, Curve curve);
    void SetCameraInputEnabled(bool isEnabled);
    void SetGameMode(Text mode);
    void SetMetaView(int map);
    void SetTransitionScreenControlled(bool isControlled);
    void ShowTransitionScreen() { ShowTransitionScreenType("base"); }
    void ShowTransitionScreenType(Text view);
    void CloseTransitionScreen();
    void StartTutorialBattle(Text battle);
    void StartTutorialBattleConnectTimeout(float seconds);
    void ShowBattleResultDialog(Text name, Text report, Text player);
    void Disconnect(Text messageType, Text reason);
    void PlayEndCombatMusic(int outcome);  // 0: lost, 1: won, other values: a draw

    class ScrollCamera* FindCamera(IfOtherView ifOther) const;
    void OnTutorialBattleConnectTimeout();
    void OnReportLoaded(Ref<ZelObject> file, Text name, Text player, ScriptWait& wait);
    void OnReportFailed(Text path, ScriptWait& wait);
    bool mIsControllingTransitionScreen = false;
    RunningTimer mTutorialTimeout;
};

}  // namespace qd
