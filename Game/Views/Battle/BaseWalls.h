#pragma once
#include "Game/Visual/ShapeLines.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatModule;
class CombatView;

// The lines that join buildings of an attacked base: walls between emitters, which the server switches on and off, and
// links between neighbouring buildings in some bases. A line disappears when one of its two buildings is lost.
class BaseWalls : public Disposable {
public:
    explicit BaseWalls(CombatView& view) : mView(view) {}
    void Dispose() override;
    void Update(float dt);
    void ProcessWallState(const comms::BarrierConnection& wall);
    size_t Count() const { return mLinks.size(); }
private:
    struct Link {
        std::string_view Kind;
        uint32_t From, To;  // the buildings' ids in the battle
        std::vector<Ref<ModuleConnectionEffect>> Layers;
        bool IsOn = true;
    };
    void Build();
    void AddWall(const comms::BarrierConnection& wall);
    void AddLinks(std::string_view kind);
    void Add(std::string_view kind, const CombatModule& from, const CombatModule& to, bool isOn = true);
    const CombatModule* Find(uint32_t id) const;  // null for a building that is lost
    CombatView& mView;
    std::vector<Link> mLinks;
    size_t mKnown = 0;  // how many buildings there were when the links were made
};

}  // namespace qd
