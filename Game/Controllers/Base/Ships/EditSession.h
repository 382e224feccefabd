#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include <map>
#include <optional>

namespace qd {

class BaseObjectController;
class ConsumableController;

// What unsaved designs of ships and of modules have in common: what they cost, and what they use of the player's
// things. Items are marked as used. As long as the design is open, it alone holds the original's persistent pieces.
class EditSession {
    using Text = std::string_view;
public:
    explicit EditSession(BaseObjectController& design) : mDesign(design) {}
    BaseObjectController* Original() const;  // null once it is gone

    // ---- Price ----

    void WriteCosts();                           // of a new design: none yet
    void ForgetTimes(std::optional<Text> path);  // of a part of the design, until the server says them again

    // ---- Items: ids between semicolons, as the server says them ----

    const std::vector<std::string>& Tokens() const { return mTokens; }  // the components that use an item
    bool SetTokens(Text ids);                                           // false when they are the same
    void SetRemovedPersistentTokens(Text ids);  // persistent pieces that were taken off: they give one back
    void CountTokens();                         // again: the design has other components
    void ReleaseTokens();

    // ---- Pieces ----

    void Borrow(const std::vector<EquipedComponent>& equipment);  // the persistent ones among them, and only once
    void GiveBack();
    void TakeBack();  // what was given back: the design goes on
    void RememberTally(std::map<std::string, int> tally) { mStartingTally = std::move(tally); }
    // The original had more of a type than the design has now, so one may always be put back.
    bool HasSpare(Text type, const std::map<std::string, int>& present) const;

    void End();     // frees all that the design uses, for good
    void Cancel();  // the player leaves the design: it ends on both sides
private:
    void Use(const std::vector<std::string>& components, int step);
    BaseObjectController& mDesign;
    std::vector<std::string> mTokens, mRemovedTokens;
    std::vector<Ref<ConsumableController>> mUsed;
    std::vector<EquipedComponent> mBorrowed, mGivenBack;
    std::map<std::string, int> mStartingTally;
    bool mHasBorrowed = false, mHasEnded = false;
};

}  // namespace qd
