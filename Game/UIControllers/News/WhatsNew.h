#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class BaseObjectController;

// Shows the developers' notes about new features. The newest note opens by itself if the player hasn't seen it yet. The
// player can open all of them. There is one object for each session.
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
