#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/DataTreeLink.h"

namespace qd {

// The pieces of a blueprint that the player has. The value "instance" in the blueprint's definition links to this
// object.
class BlueprintController : public BaseObjectController {
public:
    // The value of "instance" in a blueprint's definition while the player has no piece of the blueprint.
    static constexpr std::string_view STATIC_BLUEPRINT_INSTANCE_REDIRECT = ">!/static.blueprint";
    void Init() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(std::string_view name, const Value& value) override;
    const std::string& TypeId() const { return mType; }
    int NumberOfPieces() const { return mCurPieces; }
    int TotalOfPieces() const { return mTotalPieces; }
    void BuyBlueprint();  // buys the missing pieces; "isBuying" is 1 until the server has answered
    Event<std::string_view> OnBlueprintComplete;
private:
    void ResponseOnBlueprintComplete();
    void ShowBuying(int isBuying) { Node().SetItem("isBuying", isBuying); }
    static const LineTable<BlueprintController> EVENTS;
    DataTreeLink mLink{*this, STATIC_BLUEPRINT_INSTANCE_REDIRECT};
    std::string mType;
    int mCurPieces = 0, mTotalPieces = 0;
};

namespace BlueprintHelper {
void BuyBlueprint(const BaseController& base, std::string_view type);
// Returns the path of the blueprint's definition. `path` leads to the definition itself, or to an object that the
// player has.
std::string GetStaticPath(std::string_view path);
// The player's pieces of the blueprint whose definition is at `staticPath`; null: there are none.
BlueprintController* GetController(const BaseController& base, std::string_view staticPath);
}  // namespace BlueprintHelper

}  // namespace qd
