#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

// Notes on what is new in the game, page by page. The server sends each note on request. It stays at "ID.NOTE" of the
// object's node. "prev" and "next" are the notes before and after it; "0" means that there is none.
class WhatsNewManagerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static WhatsNewManagerController* Current();  // the object in the player's base; null during a tutorial
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // Whether there is a note that the player hasn't seen.
    bool RequestLatestWhatsNew() const { return mLatestNews != mLatestSeen; }
    // Asks for the note before (`dir` -1) or after (1) the note `index`. With "0" as `index`, asks for the newest note.
    enum class AskedBy { GAME, FEED, PLAYER, OPEN_PAGE };  // `FEED`: the news feed lists the note without opening it
    void RequestWhatsNew(Text index, int dir, AskedBy askedBy);
    Context* Note(Text noteId) const { return CurrentContext() ? CurrentContext()->Exists(noteId) : nullptr; }

    Event<Text> OnNewDataRecieved;  // a note has come
    Event<Text, bool> OnShowNote;   // a note should be shown; true: the player has asked for it
private:
    static const LineTable<WhatsNewManagerController> EVENTS;
    void ProcessData(LineSubject, Text noteId, Text previous, Text next, Text data);
    const Ref<PendingOrder> mAsking = New<PendingOrder>();  // runs while the player waits for a note
    std::string mLatestNews, mLatestSeen;
    AskedBy mAskedBy = AskedBy::GAME;
    bool mIsForFeed = false;  // one of the expected answers is for the news feed
    // the dialog that was in front when the player asked for a note, if there was one
    std::optional<WeakRef<DialogController>> mAskedIn;
};

}  // namespace qd
