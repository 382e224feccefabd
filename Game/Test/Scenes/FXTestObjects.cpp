#include "Game/Test/Scenes/FXTestObjects.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/GameController.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Test/Scenes/BattleStage.h"
#include "Game/Test/Scenes/FXTestEffects.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Game/Test/Scenes/VisualTest.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(FXTestShip)
DESCRIBE(FXTestShipSpawner)
DESCRIBE_RECORD(FXTestShipSpawner::TestShipItem)
DESCRIBE_RECORD(FXTestShipSpawner::TestShipSet)
DESCRIBE(FXTestObject)
DESCRIBE(FXTestModule)
DESCRIBE(FXTestMetaObject)

static void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

// ---- Ships ----

void FXTestShip::BeginLoading() {
    auto* battle = GetManager()->StageAs<BattleStage>();
    if (!battle) return;
    mType = type.empty() ? Define("Scene_", path, "template") : type;
    mParts.clear();
    for (const std::string* name : {&shieldName, &screenName})
        if (!name->empty()) mParts.push_back(Define("SHI_", *name, "visual"));
    mShip = battle->AddShip();
    UpdateStage();
}

void FXTestShip::UpdateStage() const {
    GetManager()->StageAs<BattleStage>()->SetShip(mShip,
        {.Type = mType,
            .Parts = mParts,
            .Place = GetPosition(),
            .Forward = GetForward() * 100.f,
            .Health = hasEnded && IsReady() ? 0 : health,
            .Shield = shield,
            .IsOwn = isPlayerShip,
            .IsHidden = screenEnabled});
}

FXTestComponent::Loaded FXTestShip::HasLoaded() {
    const auto* battle = GetManager()->StageAs<BattleStage>();
    if (!battle) return Loaded::NEVER;
    Ship* ship = battle->View().GetShipFromId(mShip);
    if (ship && ship->Skin() != skin) {
        ship->SetSkin(skin);
        ship->UpdateState();
    }
    return ship && ship->HasDisplay() ? Loaded::YES : Loaded::NOT_YET;
}

void FXTestShip::Run(float) { UpdateStage(); }

void FXTestShip::Cleanup() {
    auto* battle = GetManager() ? GetManager()->StageAs<BattleStage>() : nullptr;
    if (const uint32_t ship = std::exchange(mShip, 0); battle && ship != 0) battle->RemoveShip(ship);
}

void FXTestShipSpawner::BeginLoading() {
    size_t count = 0, i = 0;
    for (const TestShipSet& set : shipData)
        if (set.enabled) count += set.shipItems.size();
    const size_t columns = VisualTest::ColumnsFor(count);
    for (const TestShipSet& set : shipData)
        for (size_t k = 0; set.enabled && k < set.shipItems.size(); ++k, ++i)
            SpawnItem(
                set.shipItems[k], fmt::format("{} ({})", set.name, k + 1), Vector2(i % columns, i / columns) * spacing);
}

void FXTestShipSpawner::SpawnItem(const TestShipItem& item, const std::string& name, const Vector2& place) {
    const Ref<SceneObject> object = New<SceneObject>(name, &Object());
    object->SetLocalPosition({place, 0});
    if (rotationSpeed > 0) object->Add<AutoRotater>().rotationSpeed = rotationSpeed;
    auto& ship = object->Add<FXTestShip>();
    ship.path = item.path;
    ship.skin = item.skin;
    ship.Startup();
}

void FXTestShipSpawner::Cleanup() {
    for (const Ref<SceneObject>& ship : std::vector(Object().Children())) ship->Destroy();
}

// ---- Objects that are created by lines of a server ----

std::string FXTestObject::Id() const { return ToText(mNumber); }

std::string FXTestMetaObject::Id() const { return "100:" + FXTestObject::Id(); }

void FXTestObject::BeginLoading() {
    constexpr int ROOM = 20;  // the number of ids that each object gets, as its parts need ids, too
    static int sNext = 1000;  // above the ids of the base's own objects
    mNumber = std::exchange(sNext, sNext + ROOM);
    std::string text = "t,ID," + type + UsualLines();
    for (const std::string& line : lines) text += "\n" + line;
    ReplaceAll(text, "ID", Id());
    GetManager()->Stage()->HandleLines(text);
}

std::string FXTestModule::UsualLines() const {
    const Vector2 tile = GetPosition();
    std::string text = fmt::format("\np,ID,{:.0f},{:.0f}\ni,ID,powered,1\nf,ID,health,1", tile.x, tile.y);
    std::vector<std::string> all = parts;
    if (!shieldName.empty()) all.push_back("HI_01:" + Define("SHI_", shieldName, "visual"));
    for (size_t i = 0; i < all.size(); ++i) {
        const size_t colon = std::min(all[i].find(':'), all[i].size() - 1),
                     number = static_cast<size_t>(mNumber) + 1 + i;
        text += fmt::format("\nt,{0},{2}\ne,ID,{1},{0}", number, all[i].substr(0, colon), all[i].substr(colon + 1));
    }
    return text;
}

void FXTestModule::Cleanup() {
    FXTestObject::Cleanup();
    for (size_t i = 0; GetManager() && GetManager()->Stage() && i < parts.size() + !shieldName.empty(); ++i)
        GetManager()->Stage()->View().Controller().RemoveInstance(ToText(static_cast<size_t>(mNumber) + 1 + i));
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
    Visual* shown = Shown();
    if (!shown) return;
    if (!state.empty() && shown->CurrentVisualState() != state) shown->SetState(state);
    if (isSelected && !shown->IsSelected()) GetManager()->Stage()->View().SetSelectedEntity(shown);
}

void FXTestObject::Cleanup() {
    if (GetManager() && GetManager()->Stage()) GetManager()->Stage()->View().Controller().RemoveInstance(Id());
}

}  // namespace qd
