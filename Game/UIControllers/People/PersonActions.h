#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/Call.h"

namespace qd {

class MetaObjectController;
enum class ButtonType;

// Buttons for what the player can do with another player, such as adding a friend. At this object's path, the data tree
// has the other player's "playerId", "name" and, if known, "allianceId".
class PersonActions : public ZelBehaviour {
    DESCRIBED(PersonActions, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Person);
    METHOD(OnWriteClick);
    METHOD(OnProfileClick);
    METHOD(OnLocateClick);
    METHOD(OnBefriendClick);
    METHOD(OnAcceptClick);
    METHOD(OnUnfriendClick);
    METHOD(OnBlockClick);
    METHOD(OnFoeClick);
    METHOD(OnRemoveFoeClick);
    METHOD(OnIgnoreClick);
    METHOD(OnStopIgnoringClick);
    METHOD(OnTrustChange);
    METHOD(OnDistrustClick);
    METHOD(OnMoveThereClick);
    METHOD(OnBookmarkClick);
    DESCRIBED_END
public:
    void OnWriteClick();
    void OnProfileClick();
    void OnLocateClick();
    void OnBefriendClick();
    void OnAcceptClick();
    void OnUnfriendClick();  // ends the friendship, or withdraws a friend request
    void OnBlockClick();
    void OnFoeClick();
    void OnRemoveFoeClick();
    void OnIgnoreClick();  // hides what the other player writes in the chat and in messages
    void OnStopIgnoringClick();
    void OnTrustChange();  // reads from "isTrusted" whether the other player may join this player's battles
    void OnDistrustClick();
    void OnMoveThereClick();  // moves the player's own base next to the other player's base
    void OnBookmarkClick();
    // the other player's base, or null if it isn't on the visible map
    static MetaObjectController* FindBaseOnMap(std::string_view playerId);
protected:
    void OnFrame() override;
private:
    std::string Value(std::string_view name) const;
    std::string Id() const { return Value("playerId"); }
    // Call this before an order that removes this player from the list. The list then selects another player.
    void NoteOrder() const;
    void Ask(std::string_view what, std::string_view question, Ref<Call> onYes, ButtonType type) const;
    static void Write(std::string_view playerId, std::string_view name, std::string_view allianceId);
    static void StopIgnoringAndWrite(std::string_view playerId, std::string_view name, std::string_view allianceId);
    static void AddFoe(std::string_view playerId);
};

}  // namespace qd
