#include "Game/Views/Base/BaseGround.h"
#include "Game/Controllers/Base/Ships/Components.h"
#include "Game/Data/MapObjectParams.h"
#include "Game/Entity/BaseModule.h"
#include "Game/Views/Base/BaseGroundLights.h"
#include "Game/Views/Base/GridMarks.h"
#include "Game/Views/GameView.h"
#include "Game/Visual/PowerLines.h"
#include "Game/Visual/SceneBackground.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

static constexpr Color32 BRIGHT(255, 255, 255), DIMMED(204, 204, 204), DARK(150, 156, 172),
    IN_BATTLE(166, 168, 184);  // the colour of the ground in battles, darker than ships and shots

// The pictures of the ground: the platform, and the blocks of buildings and roads on it. `PLATFORM_TILE_SIZE` and
// `BLOCK_TILE_SIZE` are the sizes of a cell in these pictures. A block is `BLOCK_CELLS` cells wide.
static constexpr std::string_view PLATFORM = "platform", BLOCKS[] = {"deck_0", "deck_1", "deck_2", "deck_3"};
static constexpr float PLATFORM_TILE_SIZE = 44, BLOCK_TILE_SIZE = 64, BLOCK_CELLS = 4;

static BaseGroundLights::Activity ActivityOf(std::string_view state) {
    using enum BaseGroundLights::Activity;
    static constexpr std::pair<std::string_view, BaseGroundLights::Activity> ROWS[] = {{"wreck", IS_DARK},
        {"building", IS_BUILT}, {"upgrading", IS_BUILT}, {"repairing", IS_BUILT}, {"active", WORKS}};
    for (const auto& [beginning, activity] : ROWS)
        if (state.starts_with(beginning)) return activity;
    return AT_REST;
}

static std::string CategoryOf(const BaseObject& object) {
    return object.Controller()->Node().GetValueOrElse("type.category", "");
}

// Also true for minefields, which need no power, and for asteroids until they are depleted.
static bool HasPower(const BaseObject& object) {
    const auto* module = dynamic_cast<const IModuleController*>(object.Controller());
    return module ? module->IsPowered() || CategoryOf(object) == "minefield"
                  : object.CurrentVisualState() != "depleted";
}

static bool TakesPower(const BaseObject& object) {
    return object.Controller()->Node().GetValueOrElse("type.moduleConnectionMode", "").find("player")
        != std::string::npos;
}

BaseGround::BaseGround(GameView& view) : mView(view), mIso(view.Iso()) {
    mLights = New<BaseGroundLights>(mIso, view.Scene());
    mMarks = New<GridMarks>(mIso, view.Scene());
    mPowerLines = New<PowerLines>();
    view.OnObjectsChanged.Add<&BaseGround::Draw>(this);
    AtlasLoader::Load(PLATFORM, GfxTextureAtlas::LoadedCall::Make<&BaseGround::ShowPlatform>(this));
}

void BaseGround::Dispose() {
    Disposable::Dispose();
    SafeDispose(mLights);
    SafeDispose(mMarks);
    SafeDispose(mPowerLines);
}

Rect BaseGround::Extent(const IsoCartXForms& iso) {
    const float side = Footprint::GRID_SIZE * iso.TileSize();
    const Vector2 top = iso.cartToIso({side, 0}), bottom = iso.cartToIso({0, side}),
                  right = iso.cartToIso({side, side});
    return {0, top.y, right.x, bottom.y - top.y};
}

void BaseGround::Update(float dt) {
    constexpr float REACH = 30;  // lamps up to this far outside of the screen still light a part of it
    const Camera& camera = mView.GameCamera();
    const Vector2 half = Vector2(camera.Aspect(), 1) * camera.Size() + REACH,
                  corner = Vector2(camera.Object().Position()) - half;
    mLights->Update(dt, {corner.x, corner.y, 2 * half.x, 2 * half.y});
    mMarks->Update(dt);
    mPowerLines->Update(dt);
}

void BaseGround::SetPoweredDistance(int cells) {
    mPoweredDistance = cells;
    mView.RequestRefresh();
}

void BaseGround::Draw() {
    DrawGround();
    FindPowerLines();
}

// ---- Pictures on the ground ----

Ref<GfxDisplay> LayOnGround(
    const IsoCartXForms& iso, const Ref<GfxTextureAtlas>& atlas, const GroundPicture& picture, const Vector2& cell) {
    const GfxTextureAtlasInfo* drawn = atlas->GetInfo(picture.Name);
    if (!drawn || drawn->Frames.empty()) return nullptr;
    const SpriteInfoParams& frame = drawn->Frames[0];
    const float scale = iso.TileSize() / picture.TileSize;
    DisplayParams params;
    params.Url = picture.Name;
    params.BitmapParams.HotSpot = Vector2(frame.HotspotX, frame.HotspotY) * scale;
    params.BitmapParams.Area = {0, 0, frame.Width * scale, frame.Height * scale};
    const Ref<GfxDisplay> shown = New<GfxSprite>("deck", atlas, params);
    shown->SetPosition(iso.cartGridToIsoCellCenter(cell));
    return shown;
}

void BaseGround::Lay(const Ref<GfxTextureAtlas>& atlas, const GroundPicture& picture, const Vector2& cell) {
    const Ref<GfxDisplay> shown = LayOnGround(mIso, atlas, picture, cell);
    if (shown && mView.IsBattle()) shown->SetColor(IN_BATTLE);
    mGround.push_back(shown);
}

void BaseGround::ShowPlatform(Ref<GfxTextureAtlas> atlas) {
    Lay(atlas, {PLATFORM, PLATFORM_TILE_SIZE}, {0, 0});
    AtlasLoader::Load(BLOCKS[0], GfxTextureAtlas::LoadedCall::Make<&BaseGround::ShowBlocks>(this));
}

void BaseGround::ShowBlocks(Ref<GfxTextureAtlas> atlas) {
    mHasRoads = true;
    // Each text is a row of blocks, from the left corner of the platform to the upper one.
    static constexpr std::string_view PLAN[] = {"00120", "01000", "20001", "01000", "20013"};
    for (size_t y = 0; y < std::size(PLAN); ++y)
        for (size_t x = 0; x < PLAN[y].size(); ++x)
            Lay(atlas, {BLOCKS[PLAN[y][x] - '0'], BLOCK_TILE_SIZE}, Vector2(x, y) * BLOCK_CELLS);
    // The sky isn't drawn where the platform covers it. The outermost cells are left out, as the platform's picture may
    // be transparent there.
    constexpr float EDGE = 1;
    const float first = EDGE * mIso.TileSize(), last = (Footprint::GRID_SIZE - EDGE) * mIso.TileSize();
    mView.Background().SetCover({mIso.cartToIso({first, first}), mIso.cartToIso({last, first}),
        mIso.cartToIso({last, last}), mIso.cartToIso({first, last})});
    mView.RequestRefresh();
}

// ---- Power ----

struct BaseGround::Power {
    bool HasSource() const {
        return std::ranges::any_of(
            Modules, [](const PowerGrid::Module& module) { return module.Is != PowerGrid::Role::CONSUMER; });
    }

    std::vector<PowerGrid::Module> Modules;  // all buildings with power, except for one that the player is moving
    std::vector<Vector2> Obstacles;
};

BaseGround::Power BaseGround::FindPower() const {
    Power power;
    for (const Ref<Entity>& child : mView.ModuleEntityLayer().Children()) {
        const auto* object = dynamic_cast<const BaseObject*>(child.Get());
        const IGridPositionableController* place = object && !object->IsDisposed() ? object->OnGrid() : nullptr;
        if (!place) continue;
        const auto* held = dynamic_cast<const BaseModule*>(object);
        const auto* controller = dynamic_cast<const IModuleController*>(object->Controller());
        const std::string category = CategoryOf(*object);
        if (!controller || category == "minefield") power.Obstacles.push_back(place->GridPos() + 0.5f);
        if (!controller || category == "minefield" || !controller->IsPowered() || (held && held->IsMoving())
            || !TakesPower(*object))
            continue;
        const Vector2 from = place->GridPos(), size = place->GridSize();
        auto role = PowerGrid::Role::CONSUMER;
        if (category == "outpost") role = PowerGrid::Role::CENTRE;
        else if (category == "secondaryoutpost") role = PowerGrid::Role::SOURCE;
        power.Modules.push_back({.Area = {from.x, from.y, size.x, size.y}, .Is = role});
    }
    return power;
}

// ---- Marked cells ----

// Marks the cells that have power. Returns whether the held building would have power in its present place.
bool BaseGround::MarkPower(const BaseModule& held, std::vector<GridMarks::Mark>& marks) const {
    const Power power = FindPower();
    // the held building needs no power, or it is the bridge, which supplies it
    if (!TakesPower(held) || !power.HasSource()) return true;
    const Vector2 from = held.GetFootprint()->GridPos(), size = held.OnGrid()->GridSize();
    bool hasPower = false;
    for (const Vector2& cell :
        PowerGrid::FindPoweredCells(power.Modules, static_cast<int>(Footprint::GRID_SIZE), mPoweredDistance)) {
        marks.push_back({BaseObject::CornersOf(mIso, cell, {1, 1}), GridMarks::POWERED_CELL});
        hasPower |= Rect{from.x, from.y, size.x, size.y}.Contains(cell + 0.5f);
    }
    return hasPower;
}

void BaseGround::DrawGround() {
    std::vector<GridMarks::Mark> marks;
    std::vector<BaseGroundLights::Building> buildings;
    const bool isAnySelected = mView.SelectedEntity() != nullptr;
    bool isAnyHeld = false;
    for (const Ref<Entity>& child : mView.ModuleEntityLayer().Children()) {
        const auto* object = dynamic_cast<const BaseObject*>(child.Get());
        if (!object || object->IsDisposed() || !object->OnGrid()) continue;
        const auto* held = dynamic_cast<const BaseModule*>(object);
        if (object->CurrentDisplay()) {
            const auto lit = !isAnySelected || object->IsSelected() ? BRIGHT : DIMMED;
            object->CurrentDisplay()->SetColor(HasPower(*object) ? lit : DARK);
        }
        if (const Footprint* target = held ? held->GetFootprint() : nullptr) {
            const bool hasPower = MarkPower(*held, marks);
            GridMarks::Kind mark = hasPower ? GridMarks::FREE : GridMarks::UNPOWERED;
            if (!target->Legal()) mark = GridMarks::TAKEN;
            marks.push_back({target->Corners(), mark});
            isAnyHeld = true;
            continue;
        }
        if (object->IsSelected()) marks.push_back({object->Corners(), GridMarks::CHOSEN});
        else if (!object->GetVisualParams()) marks.push_back({object->Corners(), GridMarks::PLACE});
        if (const auto* look = dynamic_cast<const Module*>(object)
                ? dynamic_cast<const ModuleParams*>(object->GetVisualParams())
                : nullptr)
            buildings.push_back({.Cell = object->OnGrid()->GridPos(),
                .Size = object->OnGrid()->GridSize(),
                .Lamps = look->Lamps,
                .Does = HasPower(*object) ? ActivityOf(object->CurrentVisualState())
                                          : BaseGroundLights::Activity::IS_DARK});
    }
    if (isAnyHeld != std::exchange(mIsAnyHeld, isAnyHeld))
        for (const Ref<Entity>& child : mView.ModuleEntityLayer().Children())
            if (auto* module = dynamic_cast<BaseModule*>(child.Get())) module->ShowRange(isAnyHeld);
    for (const auto& [name, hint] : GridMarks::Hints)
        marks.push_back({BaseObject::CornersOf(mIso, hint.Cell, hint.Size), GridMarks::HINT, hint.Color});
    mMarks->Show(std::move(marks));
    mLights->SetBuildings(std::move(buildings));
}

// Draws lines from the bridge to all buildings with power. Power passes from building to building.
void BaseGround::FindPowerLines() {
    const Power power = FindPower();
    const bool hasBridge = power.HasSource();  // false if the bridge isn't known yet, or was lost in a battle
    mPowerLines->SetLines(hasBridge ? PowerGrid::FindLines(power.Modules, power.Obstacles, mPoweredDistance, mIso)
                                    : std::vector<PowerGrid::Line>());
}

}  // namespace qd
