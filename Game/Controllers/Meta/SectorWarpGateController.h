#pragma once
#include "Game/Controllers/Meta/MetaSpawnerController.h"

namespace qd {

// A gate to another sector. It is locked while the player can't go there.
class SectorWarpGateController : public MetaSpawnerController {
public:
    static constexpr int NONE = -1;
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaSpawnerController::Dispatch(line); }
    Text GetCurrentContextMenuState() const override;
    bool IsLocked() const { return mDestId == NONE; }
    int DestId() const { return mDestId; }              // the map to which the gate leads now
    int StaticDestId() const { return mStaticDestId; }  // the map to which the gate usually leads
    bool IsStatic() const { return mIsStatic; }
    int GetLocalId() const { return mLocalId; }
    int GetRemoteId() const { return mRemoteId; }
private:
    static const LineTable<SectorWarpGateController> LINES;
    void ResponseOnInstanceGate(
        LineSubject, float x, float y, int destination, int staticDestination, bool isStatic, Text name, int master);
    void ResponseOnSetDisplayName(LineSubject, Text name);
    void ResponseOnLink(LineSubject, int local, int remote);
    void UpdateDisplayName();
    int mDestId = NONE, mStaticDestId = NONE, mLocalId = NONE, mRemoteId = NONE;
    bool mIsStatic = true;
    std::string mDisplayName;  // may contain placeholders
};

}  // namespace qd
