#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

// Notes about new things in the game. The server sends each note on request, and its node is "ID.NOTE" below this
// object's node. "prev" and "next" are the ids of the notes before and after it; "0": there is none.
class WhatsNewManagerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static WhatsNewManagerController* Current();  // null during a tutorial
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // Whether there is a note that the player hasn't read.
    bool RequestLatestWhatsNew() const { return mLatestNews != mLatestSeen; }
    // Asks for the note before (`dir` -1) or after (1) the note `index`. With "0" as `index`, asks for the newest note.
    enum class AskedBy { GAME, FEED, PLAYER, OPEN_PAGE };  // `FEED`: the news feed lists the note without opening it
    void RequestWhatsNew(Text index, int dir, AskedBy askedBy);
    Context* Note(Text noteId) const { return CurrentContext() ? CurrentContext()->Exists(noteId) : nullptr; }

    Event<Text> OnNewDataRecieved;  // the id of a note that has come from the server
    Event<Text, bool> OnShowNote;   // the id of the note to show; true: the player has asked for it
private:
    static const LineTable<WhatsNewManagerController> EVENTS;
    void ProcessData(LineSubject, Text noteId, Text previous, Text next, Text data);
    const Ref<PendingOrder> mAsking = New<PendingOrder>();
    std::string mLatestNews, mLatestSeen;
    AskedBy mAskedBy = AskedBy::GAME;
    bool mIsForFeed = false;  // one of the notes that were requested is for the news feed
    // the top dialog when the player asked for a note; no value: there was none
    std::optional<WeakRef<DialogController>> mAskedIn;
};

}  // namespace qd
