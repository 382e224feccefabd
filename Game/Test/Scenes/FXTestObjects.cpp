#include "Game/Test/Scenes/FXTestObjects.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/GameController.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Test/Scenes/BattleStage.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(FXTestShip)
DESCRIBE(FXTestObject)
DESCRIBE(FXTestModule)
DESCRIBE(FXTestMetaObject)

static void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size())) text.replace(at, from.size(), to);
}

// ---- Ships ----

void FXTestShip::BeginLoading() {
    auto* battle = GetManager()->StageAs<BattleStage>();
    if (!battle) return;
    if (type.empty()) {                                 // one that is nothing but its look
        std::string name = "Scene_" + path;
        ReplaceAll(name, "/", "_");
        const Ref<Context> definition = Context::Root().Get("objects." + name);
        definition->SetItem("template", path);
        definition->SetItem("health", 100.f);
        type = name;
    }
    mShip = battle->AddShip();
    Tell();
}
void FXTestShip::Tell() const {
    GetManager()->StageAs<BattleStage>()->SetShip(mShip, {.Type = type, .Place = GetPosition(), .Forward = GetForward() * 100.f, .Health = hasEnded ? 0 : health,
        .Shield = shield, .IsOwn = isPlayerShip, .HasPhaseScreen = screenEnabled});
}
FXTestComponent::Loaded FXTestShip::HasLoaded() {
    const auto* battle = GetManager()->StageAs<BattleStage>();
    if (!battle) return Loaded::NEVER;
    const Ship* ship = battle->View().GetShipFromId(mShip);
    return ship && ship->HasDisplay() ? Loaded::YES : Loaded::NOT_YET;
}
void FXTestShip::Run(float) { Tell(); }
void FXTestShip::Cleanup() {
    auto* battle = GetManager() ? GetManager()->StageAs<BattleStage>() : nullptr;
    if (const uint32_t ship = std::exchange(mShip, 0); battle && ship != 0) battle->RemoveShip(ship);
}

// ---- What lines make ----

std::string FXTestObject::Id() const { return ToText(mNumber); }
std::string FXTestMetaObject::Id() const { return "100:" + FXTestObject::Id(); }

void FXTestObject::BeginLoading() {
    static int sNext = 1000;                            // beyond those that a base has by itself
    mNumber = sNext++;
    std::string text = "t,ID," + type + UsualLines();
    for (const std::string& line : lines) text += "\n" + line;
    ReplaceAll(text, "ID", Id());
    GetManager()->Stage()->Tell(text);
}
std::string FXTestModule::UsualLines() const {
    const Vector2 tile = GetPosition();
    return fmt::format("\np,ID,{:.0f},{:.0f}\ni,ID,powered,1\nf,ID,health,1", tile.x, tile.y);
}
Visual* FXTestObject::Shown() const {
    const CommonView& view = GetManager()->Stage()->View();
    const ObjectController* controller = view.Controller().FindObj(Id());
    return controller ? view.GetEntityFromController(*controller) : nullptr;
}
FXTestComponent::Loaded FXTestObject::HasLoaded() {
    if (!GetManager()->Stage()->View().Controller().FindObj(Id())) return Loaded::NEVER;
    const Visual* shown = Shown();
    return shown && shown->HasDisplay() ? Loaded::YES : Loaded::NOT_YET;
}
Vector2 FXTestObject::SeenAt() const { return Shown() ? Shown()->Pos() : GetPosition(); }
void FXTestObject::Run(float) {
    if (Visual* shown = state.empty() ? nullptr : Shown(); shown && shown->CurrentVisualState() != state) shown->SetState(state);
}
void FXTestObject::Cleanup() {
    if (GetManager() && GetManager()->Stage()) GetManager()->Stage()->Tell("d," + Id());
}

}  // namespace qd
