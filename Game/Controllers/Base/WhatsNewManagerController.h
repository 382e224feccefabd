#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

// Notes on what is new in the game, page by page. Each note comes when it is asked for, and stays at "ID.NOTE" of the
// object's node, with the notes before and after it as "prev" and "next" ("0": none).
class WhatsNewManagerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static WhatsNewManagerController* Current();  // the one of the player's base; null while a tutorial leads
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // Whether there is a note that the player hasn't seen.
    bool RequestLatestWhatsNew() const { return mLatestNews != mLatestSeen; }
    // Asks for the note before (`dir` -1) or after (1) the note `index`; from "0" for the newest.
    enum class AskedBy { GAME, FEED, PLAYER, OPEN_PAGE };  // `FEED`: the news feed lists the note and doesn't open it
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
    bool mIsForFeed = false;                            // one of the answers to come is for the news feed
    std::optional<WeakRef<DialogController>> mAskedIn;  // the front dialog when a note was asked for, if any
};

}  // namespace qd
