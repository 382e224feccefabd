#pragma once
#include "Game/Doors/SystemMessage.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Scene/SceneObject.h"
#include <deque>

namespace qd {

// Shows one message above everything else, without the dialog manager. Others wait until it is removed.
class UserFacingErrorMessage : public Singleton<UserFacingErrorMessage> {
public:
    void OpenDoor();                                 // from now on other folders can show messages
    bool ShowMessage(const SystemMessage& message);  // false when it waits, or can't be shown
    void RemoveMessage();                            // then the next one that waits is shown
    void RemoveAllMessages();
    bool IsActive() const { return mDialog && mDialog->IsActiveInHierarchy(); }
    const std::string& Text() const { return mShown.Text; }  // of the visible message
    bool OnBackButtonPress();                                // true when the press was for the message
    void PressButton();
private:
    static constexpr Logger log = Log::GetLoggerForClass<UserFacingErrorMessage>();
    bool Open(const SystemMessage& message);
    void OnAnyPressed(SceneObject* button);
    Ref<SceneObject> mDialog;
    SystemMessage mShown;
    std::deque<SystemMessage> mWaiting;
};

}  // namespace qd
