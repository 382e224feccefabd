#include "Game/UIControllers/Common/PlayerProfilePicture.h"
#include "Game/Accounts/AvatarLoader.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Common/RemotePicture.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

DESCRIBE(PlayerProfilePicture)
DESCRIBE(PlayerBust)

void PlayerBust::UpdateValue(Context& context) {
    const std::string icon = Context::Root().GetNonEmptyStringOrElse(
        "people." + std::string(context.Process(BindString)) + ".icon", "characters/captain/face.png");
    m_Picture->SetImageAndPath(icon.substr(0, icon.rfind('/')), "portrait.png");
}

// The web addresses of portraits that the account services have sent.
static std::map<std::string, std::string, std::less<>>& KnownAddresses() {
    static std::map<std::string, std::string, std::less<>> known;
    return known;
}

void PlayerProfilePicture::OnCreated() {
    ContextBindComponent::OnCreated();
    m_Remote->OnShown.Add<&PlayerProfilePicture::SetShown>(this);
    AvatarLoader::Inst().OnAvatarUploaded.Add<&PlayerProfilePicture::ResponseOnNewAvatar>(this);
}

void PlayerProfilePicture::SetShown(bool isShown) { Object().Get<TextureWidget>()->SetEnabled(isShown); }

void PlayerProfilePicture::UpdateValue(Context& context) {
    const std::string id(context.Process(BindString));
    if (std::exchange(mPlayerId, id) == id) return;
    m_Remote->Show("");  // also cancels a picture that is still loading
    int number = 0;
    const bool isPlayer = FromText(id, number) && number > 0;
    const std::string icon = id.empty() ? std::string() : Context::Root().GetValueOrElse("people." + id + ".icon", "");
    SetShown(!icon.empty());
    if (!icon.empty()) {
        const size_t slash = icon.rfind('/');
        return m_BuiltIn->SetImageAndPath(icon.substr(0, slash), icon.substr(slash + 1));
    }
    m_BuiltIn->SetImageAndPath("", "");
    if (isPlayer) ShowOrAsk();
}

void PlayerProfilePicture::ShowOrAsk() {
    const auto known = KnownAddresses().find(mPlayerId);
    known == KnownAddresses().end() ? AskForAddress() : ShowRemote(known->second);
}

void PlayerProfilePicture::AskForAddress() {
    using Answer = FrameworkCall;
    if (FrameworkGatewayConnection* framework = doors::Session::FrameworkComms())
        framework->GetPlayerAvatarURL(
            mPlayerId, Answer::Make<&PlayerProfilePicture::ResponseOnAddress>(this, mPlayerId));
}

void PlayerProfilePicture::ResponseOnNewAvatar() {
    KnownAddresses().erase(Config::Inst().USER_ID);
    if (mPlayerId == Config::Inst().USER_ID) AskForAddress();
}

void PlayerProfilePicture::ResponseOnAddress(const FrameworkResponse& response, std::string_view playerId) {
    Json data;
    const bool isRead = response.Successful && ParseJson(response.Data, data) && data.is_object();
    const std::string address = isRead ? ToText(ToValue(data.value("avatarURL", Json()))) : std::string();
    if (isRead) KnownAddresses()[std::string(playerId)] = address;
    if (playerId != mPlayerId) return;
    isRead ? ShowRemote(address) : AskLater();
}

// Some portraits are visible for the whole session, so a failed request is repeated after a pause.
void PlayerProfilePicture::AskLater() {
    constexpr double PAUSE = 60;  // seconds
    Scheduler::Inst().Register(New<ScheduledCall>(Call::Make<&PlayerProfilePicture::AskAgain>(this, mPlayerId), PAUSE));
}

void PlayerProfilePicture::AskAgain(std::string_view playerId) {
    if (playerId == mPlayerId) ShowOrAsk();
}

// Shows a picture from the web. Some services keep the address when the player uploads a new picture, and the old
// picture would stay on the screen. So this adds the number of uploads to the address, behind a "#". The part behind
// "#" isn't sent to the service.
void PlayerProfilePicture::ShowRemote(std::string_view address) {
    if (address.empty()) return;
    const int uploads = mPlayerId == Config::Inst().USER_ID ? AvatarLoader::Inst().Uploads() : 0;
    m_Remote->Show(uploads > 0 ? fmt::format("{}#{}", address, uploads) : std::string(address));
}

}  // namespace qd
