#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include <map>
#include <optional>

namespace qd {

class BaseObjectController;
class ConsumableController;

// What unsaved designs of ships and of modules have in common: their costs, and the player's items that they use. These
// items are marked as used. While the design is open, the original's persistent components belong to the design.
class EditSession {
    using Text = std::string_view;
public:
    explicit EditSession(BaseObjectController& design) : mDesign(design) {}
    BaseObjectController* Original() const;  // the ship or module that is changed; null once it is gone

    // ---- Price ----

    void WriteCosts();  // sets the costs of a new design to 0
    // clears the build times of a part of the design until the server sends them again
    void ForgetTimes(std::optional<Text> path);

    // ---- Items that the design uses up ----

    // the design's components that use up one of the player's items
    const std::vector<std::string>& Tokens() const { return mTokens; }
    bool SetTokens(Text ids);  // `ids` has semicolons between the ids; false: the list hasn't changed
    // Sets the persistent components that the design has removed. For each of them, the player gets an item back.
    void SetRemovedPersistentTokens(Text ids);
    // Marks the items again after the design's components have changed.
    void CountTokens();
    void ReleaseTokens();

    // ---- Pieces ----

    // Takes the persistent components in `equipment` from the original. Only the first call does so.
    void Borrow(const std::vector<EquipedComponent>& equipment);
    void GiveBack();
    void TakeBack();  // takes back the components that `GiveBack` has returned, as the design goes on
    void RememberTally(std::map<std::string, int> tally) { mStartingTally = std::move(tally); }
    // Whether the design has fewer components of this type than the original had. The player may then always put one
    // back.
    bool HasSpare(Text type, const std::map<std::string, int>& present) const;

    void End();     // frees everything that the design uses, for good
    void Cancel();  // the player closes the design: it ends here and on the server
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
