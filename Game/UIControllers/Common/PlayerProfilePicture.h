#pragma once
#include "Game/Comms/Forward.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class RemotePicture;
class UITextureComponent;

// The portrait of the player whose id is in the data tree at this component's path. Without a portrait, the template's
// picture is shown.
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
    void ResponseOnNewAvatar();
    void ResponseOnAddress(const FrameworkResponse& response, std::string_view playerId);
    void ShowRemote(std::string_view address);
    void SetShown(bool isShown);
    std::string mPlayerId;
};

// Like `PlayerProfilePicture`, but for large pictures: shows the person down to the chest.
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
