#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Patience.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

// The makers' notes on what is new, page by page. Each comes when it is asked for and stays at "ID.NOTE" of the
// object's node, with the notes before and after it as "prev" and "next" ("0": none).
class WhatsNewManagerController : public BaseObjectController {
    using Text = std::string_view;
public:
    static WhatsNewManagerController* Current();  // of the player's base; null while a tutorial leads
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // Whether there is a note that the player hasn't seen.
    bool RequestLatestWhatsNew() const { return mLatestNews != mLatestSeen; }
    // From a note to the one before it (-1) or after it (1); from "0" to the newest.
    enum class AskedBy { GAME, FEED, PLAYER, OPEN_PAGE };  // the feed lists it and doesn't open it
    void RequestWhatsNew(Text index, int dir, AskedBy askedBy);
    Context* Note(Text noteId) const { return CurrentContext() ? CurrentContext()->Exists(noteId) : nullptr; }

    Event<Text> OnNewDataRecieved;  // a note has come
    Event<Text, bool> OnShowNote;   // it should be seen; whether the player has asked for it
private:
    static const LineTable<WhatsNewManagerController> EVENTS;
    void ProcessData(LineSubject, Text noteId, Text previous, Text next, Text data);
    const Ref<Patience> mAsking = New<Patience>();  // where the player waits
    std::string mLatestNews, mLatestSeen;
    AskedBy mAskedBy = AskedBy::GAME;
    bool mIsForFeed = false;                            // one of the answers to come
    std::optional<WeakRef<DialogController>> mAskedIn;  // the front dialog when a note was asked for, if any
};

}  // namespace qd
