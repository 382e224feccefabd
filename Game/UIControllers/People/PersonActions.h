#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/Call.h"

namespace qd {

class MetaObjectController;
enum class ButtonType;

// The buttons for another player. The player's "playerId", "name" and perhaps "allianceId" are in the data tree, at the
// path of this object.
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
    METHOD(OnForgiveClick);
    METHOD(OnIgnoreClick);
    METHOD(OnHearAgainClick);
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
    void OnUnfriendClick();  // also withdraws a friend request
    void OnBlockClick();
    void OnFoeClick();
    void OnForgiveClick();
    void OnIgnoreClick();  // hides the other player's chat lines and messages
    void OnHearAgainClick();
    void OnTrustChange();  // whether the other player may join battles of this player; the value is "isTrusted"
    void OnDistrustClick();
    void OnMoveThereClick();  // moves the player's own base beside the other player's
    void OnBookmarkClick();   // bookmarks the other player's base
    // null if that base isn't on the map that is shown
    static MetaObjectController* HomeOf(std::string_view playerId);
protected:
    void OnFrame() override;
private:
    std::string Value(std::string_view name) const;
    std::string Id() const { return Value("playerId"); }
    void NoteOrder() const;  // called before an order that removes the selected player from the list
    void Ask(std::string_view what, std::string_view question, Ref<Call> onYes, ButtonType type) const;
    static void Write(std::string_view playerId, std::string_view name, std::string_view allianceId);
    static void HearAndWrite(std::string_view playerId, std::string_view name, std::string_view allianceId);
    static void AddFoe(std::string_view playerId);
};

}  // namespace qd
