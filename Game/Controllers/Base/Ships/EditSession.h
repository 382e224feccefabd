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
    BaseObjectController* Original() const;  // the ship or module that is changed; null once it is gone

    // ---- Price ----

    void WriteCosts();  // writes that a new design costs nothing yet
    // clears the build times of a part of the design until the server sends them again
    void ForgetTimes(std::optional<Text> path);

    // ---- Items that the design uses up ----

    const std::vector<std::string>& Tokens() const { return mTokens; }  // the components that use up an item
    bool SetTokens(Text ids);  // ids with semicolons between them; false when the list is the same
    // persistent pieces that were taken off, each of which gives an item back
    void SetRemovedPersistentTokens(Text ids);
    // marks the items again after the design's components have changed
    void CountTokens();
    void ReleaseTokens();

    // ---- Pieces ----

    // takes the persistent pieces among these from the original, and does so only once
    void Borrow(const std::vector<EquipedComponent>& equipment);
    void GiveBack();
    void TakeBack();  // takes again what `GiveBack` has returned, as the design goes on
    void RememberTally(std::map<std::string, int> tally) { mStartingTally = std::move(tally); }
    // The original had more of a type than the design has now, so one may always be put back.
    bool HasSpare(Text type, const std::map<std::string, int>& present) const;

    void End();     // frees all that the design uses, for good
    void Cancel();  // the player leaves the design: it ends here and on the server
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
