#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

// Notes about new things in the game. The server sends a note on request. The note's values are then stored below this
// object's node, with the note's id as key. Among them, "prev" and "next" are the ids of the previous and the next
// note, or "0" if there is none.
class WhatsNewManagerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static WhatsNewManagerController* Current();  // null during a tutorial
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // Whether there is a note that the player hasn't read.
    bool RequestLatestWhatsNew() const { return mLatestNews != mLatestSeen; }
    enum class AskedBy { GAME, FEED, PLAYER, OPEN_PAGE };  // `FEED`: the news feed lists the note without opening it
    // Asks for the note before the note `index` (`dir` is -1) or after it (`dir` is 1). If `index` is "0", asks for the
    // newest note.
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
    // The dialog that was open when the player asked for a note. If it is closed before the note comes, the note isn't
    // shown.
    std::optional<WeakRef<DialogController>> mAskedIn;
};

}  // namespace qd
