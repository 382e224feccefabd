#pragma once
#include "Game/Comms/Forward.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class RemotePicture;
class UITextureComponent;

// The face of the player whose id stands at its place: one that content has for them, else their own from the web. What
// lies below it stays to be seen while there is none.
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
    void ResponseOnNewAvatar();  // the player has given themselves another one
    void ResponseOnAddress(const FrameworkResponse& response, std::string_view playerId);
    void ShowRemote(std::string_view address);
    void SetShown(bool isShown);
    std::string mPlayerId;
};

// The same person down to the chest, for large pictures.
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
