#pragma once
#include "Game/Comms/Forward.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class RemotePicture;
class UITextureComponent;

// The portrait of the player whose id is at this component's place in the data tree. It is a picture from the content,
// or else the player's own one from the web. The template's picture is shown if there is neither.
class PlayerProfilePicture : public ContextBindComponent {
    DESCRIBED(PlayerProfilePicture, ContextBindComponent)
    FIELD(std::string, BindString) = "[playerId]";
    REQUIRED_FIELD(WeakRef<UITextureComponent>, m_BuiltIn);
    REQUIRED_FIELD(WeakRef<RemotePicture>, m_Remote);
    DESCRIBED_END
protected:
    void OnCreated() override;
    std::string_view GetBindString() override { return BindString; }
    void UpdateValue(Context& context) override;
private:
    void ShowOrAsk();
    void AskForAddress();
    void AskLater();
    void AskAgain(std::string_view playerId);
    void ResponseOnNewAvatar();  // the player has chosen another portrait for themselves
    void ResponseOnAddress(const FrameworkResponse& response, std::string_view playerId);
    void ShowRemote(std::string_view address);
    void SetShown(bool isShown);
    std::string mPlayerId;
};

// Like `PlayerProfilePicture`, but shows the person down to the chest, for large pictures.
class PlayerBust : public ContextBindComponent {
    DESCRIBED(PlayerBust, ContextBindComponent)
    FIELD(std::string, BindString) = "[playerId]";
    REQUIRED_FIELD(WeakRef<UITextureComponent>, m_Picture);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return BindString; }
    void UpdateValue(Context& context) override;
};

}  // namespace qd
