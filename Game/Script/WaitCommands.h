#pragma once
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"

namespace qd {

// Commands that wait for the player or for the game, and the answers to queries of the server.
class WaitCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
public:
    ScriptCommands GetCommands() const override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<WaitCommands>();
    void FlashSkip() {}                         // scripts may call it, but it has no effect
    void WaitForTimeOrAnyInput(float seconds);  // -1: no time limit, waits only for input
    void WaitForSwipeInputInDirection(int direction);
    void WaitForInputOn(Text targets);
    void WaitForAction(Text targets, Text /*trigger*/) { WaitForInputOn(targets); }
    void WaitForSlotFilled(Text slots);
    void WaitForEntityEvent(Text entity, Text events);
    void WaitForNotificationClose(Text notification);
    void WaitForDialogClose(Text dialog);
    void WaitForLoadingScreenClosed();
    void WaitForViewReady();
    void WaitForViewSpecific(Text /*view*/) {}  // scripts may call it, but it has no effect
    void WaitForZelTableActive(Text dialog);
    void WaitOnAnimationEvent();
    void WaitForEntity(Text entities);
    void WaitForScriptObject(Text objects);
    void WaitForScriptObjectActive(Text objects, bool isActive);
    void WaitForQuiet();
    void CenterOnScrollerIndex(Text scroller, int index);
    void CenterOnScrollerChild(Text scroller, Text child);
    void CenterOn(SceneObject& scroller, SceneObject* child);
    void ReqClientInt(Text request, int orElse, Text parameters);
    void ReqClientIntNoParms(Text request, int orElse) { ReqClientInt(request, orElse, {}); }
    void RespondWith(Text answer);
    int LaunchedFleet(int orElse) const;
};

}  // namespace qd
