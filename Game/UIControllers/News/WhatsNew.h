#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class BaseObjectController;

// Shows the makers' notes on what is new: the newest by itself if the player hasn't seen it, and all when they ask. One
// for each session.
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
