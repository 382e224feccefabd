#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class BaseObjectController;

// Shows notes by the developers about new features. If the player hasn't seen the newest note, it opens by itself.
// There is one object for each session.
class WhatsNew : public Disposable {
public:
    explicit WhatsNew(BaseController& base);
private:
    void ResponseOnNewObject(BaseObjectController& made);
    void ResponseOnViewReady();
    void TellFeed(std::string_view noteId);
    void SpawnWhatsNewDialog(std::string_view noteId, bool isPlayerSolicit);
    bool mHasAsked = false, mHasAskedForFeed = false, mIsInFeed = false;
};

}  // namespace qd
