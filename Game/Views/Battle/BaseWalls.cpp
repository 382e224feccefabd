#include "Game/Views/Battle/BaseWalls.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Entity/Combat/CombatModule.h"
#include "Game/Utils/BuildingConnections.h"
#include "Game/Views/Battle/CombatView.h"

namespace qd {

// The lines that make up a wall between two buildings. Each row has the end of the line's name, and the name of a point
// that both buildings have. The line joins these two points. Other connections only have the first line.
static constexpr std::pair<std::string_view, std::string_view> LAYERS[] = {
    {"", ""}, {"top", "BF_00"}, {"middletop", "BF_01"}, {"middlebottom", "BF_02"}, {"bottom", "BF_03"}};
static constexpr std::string_view WALL = "barrier", SOLAR = "solar", GROWN[] = {"alien", SOLAR, "altairian"};

static uint32_t IdOf(int32_t index) { return static_cast<uint32_t>(index); }

void BaseWalls::Dispose() {
    for (Link& link : mLinks) SafeDispose(link.Layers);
    mLinks.clear();
    Disposable::Dispose();
}

const CombatModule* BaseWalls::Find(uint32_t id) const {
    const auto* found = dynamic_cast<const CombatModule*>(mView.FindEntity(id));
    return found && !found->IsDead() ? found : nullptr;
}

void BaseWalls::Add(std::string_view kind, const CombatModule& from, const CombatModule& to, bool isOn) {
    Link link{kind, from.ModuleController()->ServerIndex(), to.ModuleController()->ServerIndex(), {}, isOn};
    for (const auto& [name, dummy] : LAYERS) {
        if (!dummy.empty() && (kind != WALL || !from.FindDummy(dummy) || !to.FindDummy(dummy))) continue;
        const auto layer = New<ModuleConnectionEffect>(kind, name);
        layer->SetPositions(Vector2(from.GetWeaponSlotPosition(dummy)), Vector2(to.GetWeaponSlotPosition(dummy)));
        layer->SetVisible(isOn);
        link.Layers.push_back(layer);
    }
    mLinks.push_back(std::move(link));
}

void BaseWalls::AddWall(const comms::BarrierConnection& wall) {
    const CombatModule *from = Find(IdOf(wall.emitterIndex1)), *to = Find(IdOf(wall.emitterIndex2));
    if (from && to) Add(WALL, *from, *to, !wall.isDisabled);
}

void BaseWalls::AddLinks(std::string_view kind) {
    std::vector<BuildingConnections::Building> buildings;
    for (const Ref<CombatModuleController>& module : mView.BattleController().Modules()) {
        const Context& node = module->Node();
        const std::string tag = node.GetValueOrElse("type.tag", "");
        if (!Find(module->ServerIndex()) || tag == "Minefield" || (tag == "Outpost" && kind != SOLAR)
            || node.GetValueOrElse("type.moduleConnectionMode", "") != kind)
            continue;
        buildings.push_back({module->ServerIndex(), module->GridPos(), module->GridSize()});
    }
    for (const auto& [from, to] : BuildingConnections::Find(
             buildings, kind == SOLAR ? BuildingConnections::Kind::WIRED : BuildingConnections::Kind::GROWN))
        Add(kind, *Find(from), *Find(to));
}

void BaseWalls::Build() {
    for (Link& link : mLinks) SafeDispose(link.Layers);
    mLinks.clear();
    for (const comms::BarrierConnection& wall : mView.BattleController().Facts().Walls) AddWall(wall);
    for (const std::string_view kind : GROWN) AddLinks(kind);
}

void BaseWalls::ProcessWallState(const comms::BarrierConnection& wall) {
    const auto link = std::ranges::find_if(mLinks, [&](const Link& one) {
        return one.Kind == WALL && one.From == IdOf(wall.emitterIndex1) && one.To == IdOf(wall.emitterIndex2);
    });
    // this wall is new: the server may send walls later than their buildings
    if (link == mLinks.end()) return AddWall(wall);
    link->IsOn = !wall.isDisabled;
    for (const Ref<ModuleConnectionEffect>& layer : link->Layers) layer->SetVisible(link->IsOn);
}

// Buildings appear one after the other, so all connections are made again when there are new ones.
void BaseWalls::Update(float dt) {
    size_t known = 0;
    for (const Ref<CombatModuleController>& module : mView.BattleController().Modules())
        known += mView.FindEntity(module->ServerIndex()) != nullptr;
    if (known > mKnown) Build();
    mKnown = known;
    std::erase_if(
        mLinks, [&](Link& link) { return !(Find(link.From) && Find(link.To)) && (SafeDispose(link.Layers), true); });
    for (const Link& link : mLinks)
        for (const Ref<ModuleConnectionEffect>& layer : link.Layers)
            if (link.IsOn) layer->UpdateAnimations(dt);
}

}  // namespace qd
