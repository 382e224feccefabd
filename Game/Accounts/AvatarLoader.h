#pragma once
#include "Game/Comms/Forward.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Event.h"
#include "Platform/Images/Image.h"

namespace qd {

// Loads the player's own picture: one from their device, or the one of the account with which they signed in. It is
// scaled to a small square and sent to the account services, from which other players load it. Only the main thread may
// use this.
class AvatarLoader : public Singleton<AvatarLoader> {
    using Text = std::string_view;
public:
    enum class AskedBy { GAME, PLAYER };
    static constexpr double MIN_TIME_BETWEEN_AVATAR_REFRESH = 10;  // seconds
    static constexpr int AVATAR_SIZE = 100;                        // pixels

    AvatarLoader();
    // Lets a player who asks for a new picture choose one from the gallery. Otherwise loads the picture of their
    // account.
    void GetNativeDeviceAccountImage(AskedBy asker);
    bool MayRefresh() const;  // false for some seconds after the last change
    // Makes any picture into one that the services want: square, small, a PNG file. Any thread.
    static std::string MakeAvatar(const Image& image);

    int Uploads() const { return mUploads; }  // how often a picture was sent in this run
    Event<> OnAvatarUploaded;                 // dialogs load the new picture when this is raised
private:
    static constexpr Logger log = Log::GetLoggerForClass<AvatarLoader>();
    static constexpr int LONGEST_SIDE = 8192;

    void ChooseFromGallery();
    void ResponseOnChosen(Text base64, Ref<Disposable> timeoutLock, Text playerId);
    void AskAccount(AskedBy asker);
    void ResponseOnAccount(const FrameworkResponse& response, AskedBy asker);
    static void ResponseOnAccountTimeout();
    void Load(const std::string& address, int hops, AskedBy asker);
    void Prepare(std::string file, const std::string& playerId, AskedBy asker);
    void Upload(const std::string& avatar, const std::string& playerId, AskedBy asker);
    void Send();
    void ResponseOnUpload(const FrameworkResponse& response);
    void GiveUp();
    void WaitFor(Ref<Call> onTimeout);
    static void ShowFailure(AskedBy asker, Text text);

    double mLastAvatarRefreshTime = -MIN_TIME_BETWEEN_AVATAR_REFRESH;
    int mUploads = 0;
    bool mIsChoosing = false;
    struct Picture {
        std::string Text, PlayerId;  // `Text` is the picture as Base64
        AskedBy Asker;
    };
    std::optional<Picture> mUpload;
    RunningTimer mWaitTimer;
};

}  // namespace qd
