#pragma once
#include "Game/Doors/SystemMessage.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Scene/SceneObject.h"
#include <deque>

namespace qd {

// Shows a message in front of everything else, without the dialog manager. There is only one at a time. Other messages
// wait until it is removed.
class UserFacingErrorMessage : public Singleton<UserFacingErrorMessage> {
public:
    void OpenDoor();                                 // makes `doors::SystemMessages` show its messages here
    bool ShowMessage(const SystemMessage& message);  // returns false if the message can't be shown now
    void RemoveMessage();  // removes the visible message, and shows the next one if there is any
    void RemoveAllMessages();
    bool IsActive() const { return mDialog && mDialog->IsActiveInHierarchy(); }
    const std::string& Text() const { return mShown.Text; }
    bool OnBackButtonPress();  // returns true if the message has handled the key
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
