#pragma once
#include "Game/Controllers/Base/Components.h"
#include <map>

namespace qd {

class BaseObjectController;
class ConsumableController;

// What an unsaved design of a ship or a module uses of the player's things: items, which are marked as used; and the persistent
// pieces of the original, which only the design holds meanwhile.
class EditSession {
    using Text = std::string_view;
public:
    explicit EditSession(BaseObjectController& design) : mDesign(design) {}
    BaseObjectController* Original() const;             // null once it is gone

    // ---- Items: ids between semicolons, as the server says them ----

    const std::vector<std::string>& Tokens() const { return mTokens; }          // components that use one
    bool SetTokens(Text ids);                           // false when they are the same
    void SetRemovedPersistentTokens(Text ids);          // persistent pieces that were taken off: they give one back
    void CountTokens();                                 // again: the design has other components
    void ReleaseTokens();

    // ---- Pieces ----

    void Borrow(const std::vector<EquipedComponent>& equipment);        // the persistent ones; once
    void GiveBack();
    void RememberTally(std::map<std::string, int> tally) { mStartingTally = std::move(tally); }
    // The original had more of a type than the design has now, so one may always be put back.
    bool HasSpare(Text type, const std::map<std::string, int>& present) const;

    void End();                                         // nothing is used any more, and nothing will be
private:
    void Use(const std::vector<std::string>& components, int step);
    BaseObjectController& mDesign;
    std::vector<std::string> mTokens, mRemovedTokens;
    std::vector<Ref<ConsumableController>> mUsed;
    std::vector<EquipedComponent> mBorrowed;
    std::map<std::string, int> mStartingTally;
    bool mHasBorrowed = false, mHasEnded = false;
};

}  // namespace qd
