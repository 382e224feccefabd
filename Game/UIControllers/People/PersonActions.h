#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/Call.h"

namespace qd {

class MetaObjectController;
enum class ButtonType;

// What buttons can do about another player. Their "playerId", "name" and perhaps "allianceId" stand at the object's
// place in the data tree.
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
    void OnUnfriendClick();  // also takes back the player's own request
    void OnBlockClick();
    void OnFoeClick();
    void OnForgiveClick();
    void OnIgnoreClick();  // hides their chat and letters
    void OnHearAgainClick();
    void OnTrustChange();  // whether they may join the player's battles: "isTrusted"
    void OnDistrustClick();
    void OnMoveThereClick();                                         // moves the player's base there
    void OnBookmarkClick();                                          // bookmarks the place where they live
    static MetaObjectController* HomeOf(std::string_view playerId);  // null: it isn't on the map that is shown
protected:
    void OnFrame() override;
private:
    std::string Value(std::string_view name) const;
    std::string Id() const { return Value("playerId"); }
    void NoteOrder() const;  // the order removes the chosen player from their list
    void Ask(std::string_view what, std::string_view question, Ref<Call> onYes, ButtonType type) const;
    static void Write(std::string_view playerId, std::string_view name, std::string_view allianceId);
    static void HearAndWrite(std::string_view playerId, std::string_view name, std::string_view allianceId);
    static void AddFoe(std::string_view playerId);
};

}  // namespace qd
