#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Utils/JSONUtils.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Receives the messages of the phone's app once a frame, and passes each one to its handler.
class GameClientManager : public ZelBehaviour {
    DESCRIBED(GameClientManager, ZelBehaviour)
    DESCRIBED_END
public:
    using Text = std::string_view;
    static GameClientManager* Inst() { return sInstance.Get(); }

    // Returns the slot that receives the app's messages with this name, such as "OnGoogleLoginComplete". `OPERATIONS`
    // lists all names.
    using Handler = Slot<void(Text text)>;
    static Handler& On(Text operation);
    // Handles one message, as if the phone's app had sent it.
    void Receive(Text operation, Text text);

    // Registers the callback for a question to the phone's app. The app's answer must contain the id that this function
    // returns: {"responseid": "1", "response": {...}}.
    template <class T> std::string RequestExternal(Ref<CallWith<const T&>> callback) {
        return AddExternalCall([callback](Text response) {
            if (T value; JSONUtils::Deserialise(response, value, "ExternalResponse")) callback->Process(value);
        });
    }
    // drops the callbacks of all questions that have no answer yet
    void ClearCallbacks() { mPendingExternalCalls.clear(); }

    // `receiver` gets the next picture that the player picks, as Base64, or an empty text. Call this function before
    // `QDAndroidBridge::GetImage`.
    void OnAndroidImageLoaded(Ref<CallWith<Text>> receiver) { mImageReceivers.push_back(std::move(receiver)); }
    static void RequestImmersionUpdate();  // asks the phone to let the game fill the whole screen again
protected:
    void OnCreated() override { sInstance = this; }
    void OnFrame() override;
private:
    struct Operation;
    static const Operation OPERATIONS[];
    using ExternalCall = std::function<void(Text response)>;
    std::string AddExternalCall(ExternalCall call);

    void OnServerConfigDataLoaded(Text text);
    void SetGoogleAdvertisingID(Text text);
    void InstallReferrerReceived(Text text);
    void OnRegisterPushToken(Text text);
    void AndroidImageIntent(Text text);
    void OnMemoryWarning(Text text);
    void InfoLog(Text text);
    void ErrorLog(Text text);
    void RemoteLog(Text text);
    void ExternalResponse(Text text);

    inline static WeakRef<GameClientManager> sInstance;
    inline static int sUniqueExternalCallbackId = 0;
    std::map<std::string, ExternalCall, std::less<>> mPendingExternalCalls;
    std::vector<Ref<CallWith<Text>>> mImageReceivers;
    int mMemWarnCount = 0;
    bool mKeyboardVisible = false;
};

}  // namespace qd
