#include "Game/Entity/ModuleShield.h"
#include "Game/Controllers/Base/Ships/Components.h"
#include "Game/Controllers/ObjectController.h"
#include "Game/Data/MapObjectParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

std::string ModuleShield::TypeOf(const IModuleController& module) {
    for (const EquipedComponent& fitted : module.EquipedComponents())
        if (const auto* object = dynamic_cast<const ObjectController*>(fitted.Component.Get());
            object && fitted.Component->IsShield())
            return object->Node().GetValueOrElse("type.visual", "");
    return {};
}

void ModuleShield::Hide() {
    SafeDispose(mInstance);
    mType.clear();
}

void ModuleShield::Update(const IModuleController& module, const ModuleParams* look, const Rect& ground, bool isUp) {
    const std::string type = TypeOf(module);
    if (type.empty()) return Hide();
    if (mType != type) {
        Hide();
        GfxViewport* viewport = Gfx::Inst().GetViewport("buildingstop4");
        const RealtimeParameters<GlobalParams> global(GlobalParams::URL);
        if (!viewport || !global.Data()) return;
        mType = type;
        mStrength = isUp ? 1 : 0;
        mInstance = ShieldMesh::Create(PartOf(*global.Data(), global.Data()->Shields), *viewport).CreateInstance(type);
    }
    if (!mInstance) return;
    const float step = TimeManager::GetDt() * 1000
        / static_cast<float>(std::max(mInstance->Params().ModuleGradientDuration, 1));
    mStrength = std::clamp(mStrength + (isUp ? step : -step), 0.f, 1.f);
    mInstance->SetStrength(mStrength);
    constexpr float PART_OF_GROUND = 0.45f;  // the radius of the shield, as a share of the ground's width
    const Vector2 middle = ground.Center() - Vector2(0, mInstance->Params().OffsetY + (look ? look->ShieldOffsetY : 0));
    mInstance->SetMatrix(PlacementMatrix(
        {middle, 0}, {1, 0, 0, 0}, Vector3(ground.width * PART_OF_GROUND * (look ? look->ShieldScale : 1))));
}

}  // namespace qd
