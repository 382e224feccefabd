#include "Game/Test/Scenes/SceneStage.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Doors/Maps.h"
#include "Game/Test/Scenes/BattleStage.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Views/Maps/SectorView.h"

namespace qd {

class BaseStage : public SceneStage {
public:
    explicit BaseStage(int map) : mMap(map) {
        doors::Maps::HomePlanet.Set<&BaseStage::Map>(this);
        mBase->OnDataReady();
        mBase->OnAllDataSent();
        mView = New<BaseView>(*mBase);
        ISceneView::Current.SetObject(mView.Get());
        mView->Init(nullptr);
    }

    void Dispose() override {
        SafeDispose(mView);
        mBase->Dispose();
        mProvider->Dispose();
        SceneStage::Dispose();
    }

    CommonView& View() const override { return *mView; }

    void HandleLines(std::string_view lines) override { mBase->DispatchText(lines); }

    void Update(float dt) override { mBase->Update(dt); }
private:
    int Map() const { return mMap; }

    const int mMap;
    const Ref<GameServiceProvider> mProvider = New<GameServiceProvider>();
    const Ref<BaseController> mBase = New<BaseController>(New<BaseGatewayConnection>(*mProvider));
    Ref<BaseView> mView;
};

class SectorStage : public SceneStage {
public:
    SectorStage() {
        const Ref<MetaConnectionHandle> map = mConnections->ConnectMeta(SECTOR, MetaConnectionType::Spectator);
        mMap = map->Controller();
        HandleLines("s,5000\neof");
        mView = New<SectorView>(map);
        ISceneView::Current.SetObject(mView.Get());
        mView->Init(nullptr);
    }

    void Dispose() override {
        SafeDispose(mView);
        mConnections->Dispose();
        mProvider->Dispose();
        SceneStage::Dispose();
    }

    CommonView& View() const override { return *mView; }

    void HandleLines(std::string_view lines) override { mMap->DispatchText(lines); }

    void Update(float) override {}
private:
    static constexpr int SECTOR = 100;
    const Ref<GameServiceProvider> mProvider = New<GameServiceProvider>();
    const Ref<SectorGatewayConnection> mComms = New<SectorGatewayConnection>(*mProvider);
    const Ref<PlayerRelations> mRelations = New<PlayerRelations>();
    const Ref<MetaConnections> mConnections = New<MetaConnections>();
    Ref<MetaController> mMap;
    Ref<SectorView> mView;
};

Ref<SceneStage> SceneStage::Make(SceneViewMode mode, int sectorIndex) {
    const int map = 100 * (std::max(sectorIndex, 0) + 1);
    if (mode == SceneViewMode::BASE) return New<BaseStage>(map + 1);
    if (mode == SceneViewMode::SECTOR) return New<SectorStage>();
    return New<BattleStage>(mode == SceneViewMode::COMBAT_BASE, map);
}

}  // namespace qd
