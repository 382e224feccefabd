/*
 * Builds a hull and its engine effects from the ship's parameters, then moves them together in
 * `Update`. Without parameters there is no hull, and `Update` does nothing.
 */
#include "Game/Visual/FlyingShip.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

FlyingShip::FlyingShip(const Look& look) : mScale(look.Scale) {
    const RealtimeParameters<VisualParams> params("GameAssets/Ship/" + std::string(look.Hull) + "/params");
    if (!params.Data()) return;
    for (const Dummy& dummy : params.Data()->Dummies)
        if (dummy.Name.starts_with("exhaust"))
            mEngines.push_back(
                {dummy.Position, dummy.Radius * mScale / 10, FxManager::Inst().CreateFxObject(look.Engine, {})});
    // Hidden until `Update` has placed them; otherwise they could be seen at the origin.
    for (const Engine& engine : mEngines)
        if (FxObject* fx = engine.Fx.Get()) fx->SetVisible(false);
    mHull = New<ShipHull>(look.Form);
    mHull->Init(look.Viewport);
    mHull->Load(params.Data()->GetState(VisualParams::STATE_NORMAL, "").value_or(""), nullptr);
}

void FlyingShip::Dispose() {
    for (Engine& engine : mEngines) engine.Fx.End();
    SafeDispose(mHull);
    Disposable::Dispose();
}

void FlyingShip::Update(const Vector3& position, float degrees, bool isVisible) {
    if (!mHull) return;
    mHull->SetVisible(isVisible);
    mHull->Show(position, degrees, mScale);
    const Quaternion turn = ShipHull::RotationFor(degrees);
    for (const Engine& engine : mEngines) {
        FxObject* fx = engine.Fx.Get();
        if (!fx) continue;
        // The engines wait for the hull, so that no flames burn without a ship.
        fx->SetVisible(isVisible && mHull->IsShown());
        fx->SetPosition(Vector2(position + turn * engine.Place * mScale));
        // The flame points against the model's y axis, which is its forward direction.
        fx->Dir = Normalized(Vector2(turn * -AXIS_Y)) * 0.01f;
        fx->Intensity = engine.Size;
    }
}

}  // namespace qd
