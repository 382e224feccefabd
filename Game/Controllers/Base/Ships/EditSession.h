#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include <map>
#include <optional>

namespace qd {

class BaseObjectController;
class ConsumableController;

// What unsaved designs of ships and of buildings have in common: their costs, and the player's items that they use.
// Some of these items are persistent components: parts that the player keeps and can move between ships and buildings.
class EditSession {
    using Text = std::string_view;
public:
    explicit EditSession(BaseObjectController& design) : mDesign(design) {}
    BaseObjectController* Original() const;  // the ship or building that is changed; null if it was removed

    // ---- Costs ----

    void WriteCosts();
    // Removes the build times of a part of the design. The server sends new ones.
    void ForgetTimes(std::optional<Text> path);

    // ---- Items that the design uses ----

    // The ids of the items that the design takes from the player's inventory.
    const std::vector<std::string>& Tokens() const { return mTokens; }
    bool SetTokens(Text ids);  // `ids` is a list with semicolons; returns false if nothing has changed
    // Sets the persistent components that the player has taken out of the design. The player gets these items back.
    void SetRemovedPersistentTokens(Text ids);
    // Counts again how many of the player's items the design uses. Call it after the design has changed.
    void CountTokens();
    void ReleaseTokens();

    // ---- Persistent components ----

    // Moves the persistent components in `equipment` from the original to the design. Later calls do nothing.
    void Borrow(const std::vector<EquipedComponent>& equipment);
    void GiveBack();
    void TakeBack();  // the design goes on, so the components that `GiveBack` has returned belong to it again
    void RememberTally(std::map<std::string, int> tally) { mStartingTally = std::move(tally); }
    // Whether the design has fewer components of this type than the original ship or building. The player can then put
    // the removed component back.
    bool CanPutBack(Text type, const std::map<std::string, int>& present) const;

    void End();     // returns everything that the design uses to the player
    void Cancel();  // call it when the player closes the design; tells the server, too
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
