#include "Game/Accounts/AvatarLoader.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Comms/Phone/QDAndroidBridge.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/ImageProcessing.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include "Platform/Http/Address.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Images/ImageUpTo.h"

namespace qd {

AvatarLoader::AvatarLoader() { doors::RootView::OnFullBaseDataLoaded.Add<&AvatarLoader::Send>(this); }

bool AvatarLoader::MayRefresh() const {
    return Clock::Seconds() - mLastAvatarRefreshTime >= MIN_TIME_BETWEEN_AVATAR_REFRESH;
}

std::string AvatarLoader::MakeAvatar(const Image& image) {
    // Scales down from a mipmap, since picking single pixels of the photograph would give noise.
    std::vector<Image> sizes = WithMipMaps(ImageProcessing::SquareCropAndCenterImage(image));
    const auto tooSmall = std::ranges::find_if(sizes, [](const Image& size) { return size.Width < AVATAR_SIZE; });
    const Image& nearest = tooSmall == sizes.begin() ? sizes.front() : *std::prev(tooSmall);
    return WritePng(Scaled(nearest, AVATAR_SIZE, AVATAR_SIZE));
}

void AvatarLoader::GetNativeDeviceAccountImage(AskedBy asker) {
    constexpr int FLAG_ENABLE_GALLERY_AVATAR = 40;
    const bool hasGallery = doors::RootView::FeatureState(FLAG_ENABLE_GALLERY_AVATAR) != 0;
    if (asker == AskedBy::PLAYER && hasGallery) ChooseFromGallery();
    else AskAccount(asker);
}

// ---- Loading a picture from the device ----

void AvatarLoader::ChooseFromGallery() {
    GameClientManager* phone = GameClientManager::Inst();
    if (!phone) return;
    if (!MayRefresh()) return ShowFailure(AskedBy::PLAYER, "[/s.avatar_soon]");
    using Chosen = CallWith<Text>;
    // A second tap opens the gallery again, but the handler for the chosen picture must be registered only once.
    if (!std::exchange(mIsChoosing, true))
        phone->OnAndroidImageLoaded(Chosen::Make<&AvatarLoader::ResponseOnChosen>(
            this, doors::Session::CreateTimeoutLock(), Config::Inst().USER_ID));
    if (!QDAndroidBridge::GetImage()) ShowFailure(AskedBy::PLAYER, "[/s.avatar_no_window]");
}

void AvatarLoader::ResponseOnChosen(Text base64, Ref<Disposable> timeoutLock, Text playerId) {
    mIsChoosing = false;
    if (timeoutLock) timeoutLock->Dispose();
    if (base64.empty()) return;  // the player has closed the gallery without a choice
    std::string file;
    if (FromBase64(base64, file)) Prepare(std::move(file), std::string(playerId), AskedBy::PLAYER);
    else ShowFailure(AskedBy::PLAYER, "[/s.avatar_unreadable]");
}

// ---- Loading the picture of the player's account ----

// Returns the full address of the account's picture at the given service; empty for services that have no pictures.
static std::string AvatarRequestUrl(std::string_view service, const std::string& address) {
    const Config& config = Config::Inst();
    if (service == "fbg" || service == "fba")
        return address + "&access_token=" + config.FB_APPID + "|" + config.FB_CLIENTTOKEN + "&redirect=false";
    if (service == "zmp") return address + "?accept=application/json";
    return service == "gpl" || service == "stm" || service == "mock" ? address : "";
}

static constexpr std::string_view NONE_THERE = "[/s.avatar_none]";

void AvatarLoader::AskAccount(AskedBy asker) {
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (!framework) return;
    if (asker == AskedBy::PLAYER && !mUpload) WaitFor(Call::Make<&AvatarLoader::ResponseOnAccountTimeout>(nullptr));
    framework->GetPlayerAvatar(FrameworkCall::Make<&AvatarLoader::ResponseOnAccount>(this, asker));
}

void AvatarLoader::ResponseOnAccountTimeout() { ShowFailure(AskedBy::PLAYER, "[/s.waiting_silent]"); }

void AvatarLoader::ResponseOnAccount(const FrameworkResponse& response, AskedBy asker) {
    if (!mUpload) mWaitTimer = nullptr;
    Json data;
    if (!response.Successful || !ParseJson(response.Data, data) || !data.is_object()) {
        log.Warn("The account services don't know the player's picture");
        return ShowFailure(asker, NONE_THERE);
    }
    const auto text = [&](const char* key) { return ToText(ToValue(data.value(key, Json()))); };
    const std::string address = text("avatar");
    Load(address.empty() ? "" : AvatarRequestUrl(text("integ"), address), 2, asker);
}

// Finds the address in an answer such as {"url": "..."} or {"data": {"url": "..."}}.
static std::string ParseAvatarUrl(std::string_view answer) {
    Json json;
    if (!answer.starts_with('{') || !ParseJson(answer, json) || !json.is_object()) return {};
    const Json inner = json.value("data", Json::object());
    const Json& place = inner.contains("url") ? inner : json;
    return ToText(ToValue(place.value("url", Json())));
}

// Loads the picture from an address. Some services answer with the picture, others with a further address.
void AvatarLoader::Load(const std::string& address, int hops, AskedBy asker) {
    constexpr size_t MOST_BYTES = 4 << 20;
    if (address.empty() || hops < 0) {
        log.Warn("No picture can be had from the player's account");
        return ShowFailure(asker, NONE_THERE);
    }
    HttpTransfer::Start({.Address = address, .MaxBytes = MOST_BYTES}, [hops, asker](HttpTransfer& transfer) {
        if (!transfer.Error().empty()) {
            log.Warn("No picture from ", AddressForLog(transfer.Request().Address), ": ", transfer.Error());
            return ShowFailure(asker, NONE_THERE);
        }
        const std::string next = ParseAvatarUrl(transfer.Body());
        if (next.empty()) Inst().Prepare(transfer.TakeBody(), Config::Inst().USER_ID, asker);
        else Inst().Load(next, hops - 1, asker);
    });
}

// ---- Sending the picture to the account services ----

void AvatarLoader::Prepare(std::string file, const std::string& playerId, AskedBy asker) {
    Workers::Run([file = std::move(file), playerId, asker] {
        Image image;
        std::string problem;
        const std::string avatar = ReadImageUpTo(LONGEST_SIDE, file, image, &problem) ? MakeAvatar(image) : "";
        MainThread::Post([avatar, playerId, asker, problem] {
            if (!avatar.empty()) return Inst().Upload(avatar, playerId, asker);
            log.Warn("The player's picture can't be read: ", problem);
            ShowFailure(asker, "[/s.avatar_unreadable]");
        });
    });
}

void AvatarLoader::Upload(const std::string& avatar, const std::string& playerId, AskedBy asker) {
    mUpload = {ToBase64(avatar), playerId, asker};
    Send();
}

// Sends the chosen picture to the account services. If there is no connection, the next session sends the picture.
void AvatarLoader::Send() {
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (!mUpload || !framework) return;
    if (mUpload->PlayerId != Config::Inst().USER_ID) return mUpload.reset();  // another player has signed in
    WaitFor(Call::Make<&AvatarLoader::GiveUp>(this));
    framework->SetPlayerAvatar(mUpload->Text, FrameworkCall::Make<&AvatarLoader::ResponseOnUpload>(this));
}

void AvatarLoader::WaitFor(Ref<Call> onTimeout) {
    constexpr double MAX_WAIT = 10;  // seconds
    mWaitTimer = New<AnswerTimeout>(std::move(onTimeout), MAX_WAIT);
}

void AvatarLoader::GiveUp() { ResponseOnUpload({}); }

void AvatarLoader::ResponseOnUpload(const FrameworkResponse& response) {
    mWaitTimer = nullptr;
    const std::optional<Picture> sent = std::exchange(mUpload, std::nullopt);
    if (response.Successful) {
        if (sent && sent->Asker == AskedBy::PLAYER) mLastAvatarRefreshTime = Clock::Seconds();
        ++mUploads;
        OnAvatarUploaded.Raise();
    } else if (sent) ShowFailure(sent->Asker, "[/s.avatar_failed]");
}

void AvatarLoader::ShowFailure(AskedBy asker, Text text) {
    if (asker != AskedBy::PLAYER) return;
    doors::Popups::ShowOutcome(
        {.Tag = "Avatar", .Title = "[/s.avatar_title]", .Message = std::string(text), .IsError = true});
}

}  // namespace qd
