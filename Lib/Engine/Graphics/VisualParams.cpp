#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/TypeInfo.h"
#include <algorithm>

namespace qd {

DESCRIBE_RECORD(StateParams)
DESCRIBE_RECORD(SkinParams)
DESCRIBE_RECORD(MeshParams)
DESCRIBE_RECORD(MeshStateParams)
DESCRIBE_RECORD(Dummy)
DESCRIBE_RECORD(VisualParams::NameStringCouple)
DESCRIBE(VisualParams)

template <class T> static const T* Find(const std::vector<T>& list, std::string T::* key, std::string_view value) {
    auto found = std::ranges::find(list, value, key);
    return found == list.end() ? nullptr : &*found;
}

void VisualParams::OnInit() {
    if (std::exchange(mIsReady, true)) return;          // content doesn't change
    for (const qd::StateParams& state : StateParams)
        if (GetStateParams(state.Name) != &state) {
            log.Info("Duplicate state key detected: ", state.Name);
            log.Remote("ERROR.VisualParams.OnAfterDeserialize", "Duplicate state key detected");
        }
    for (const MeshStateParams& state : MeshStates)
        if (!state.MeshName.empty() && !GetMeshParamsForName(state.MeshName))
            log.Error("State [", state.State, "] links to MeshName [", state.MeshName, "] which doesn't exist in ", ResourceName);
    for (const NameStringCouple& state : UpdateStates) {
        mUpdateStates.emplace_back(state.Name, ExpressionManager::Inst().Lookup(state.Value));
        if (state.Value.find('[') != std::string::npos) mBindString += state.Value;
    }
    if (!HitMaskTexture.empty()) ReadHitMask();
}
void VisualParams::ReadHitMask() {
    const Ref<ZelObject> file = Assets::LoadNow(HitMaskTexture, BYTES_KIND);
    const auto* bytes = dynamic_cast<const BytesAsset*>(file.Get());
    Image image;
    std::string problem = "there is no such file";
    if (!bytes || !ReadImage(bytes->Bytes, image, &problem) || image.Format != PixelFormat::RGBA) {
        log.Error("No hit mask in ", HitMaskTexture, ": ", problem);
        return;
    }
    mHitMaskWidth = image.Width;
    mHitMaskHeight = image.Height;
    for (int y = image.Height - 1; y >= 0; --y)
        for (int x = 0; x < image.Width; ++x) mHitMask.push_back(image.At(x, y)[3] >= 128);
}

const StateParams* VisualParams::GetStateParams(std::string_view name) const { return Find(StateParams, &qd::StateParams::Name, name); }
const MeshParams* VisualParams::GetMeshParamsForName(std::string_view name) const { return Find(Meshes, &MeshParams::Name, name); }
const MeshParams* VisualParams::GetMeshParamsForState(std::string_view state) const {
    const MeshStateParams* found = Find(MeshStates, &MeshStateParams::State, state);
    return found && !found->MeshName.empty() ? GetMeshParamsForName(found->MeshName) : nullptr;
}

std::optional<std::string_view> VisualParams::GetState(std::string_view label, std::string_view skin) const {
    if (MeshStates.empty()) return GetStateParams(label) ? label : BLANK;
    const MeshParams* mesh = GetMeshParamsForState(label);
    if (!mesh || mesh->Skins.empty()) return {};
    const SkinParams* found = Find(mesh->Skins, &SkinParams::SkinName, skin);
    if (!found) {
        log.Error("Trying to access skin [", skin, "] for state [", label, "] which doesn't exist, ", ResourceName);
        found = Find(mesh->Skins, &SkinParams::SkinName, "");
    }
    return found ? std::optional<std::string_view>(found->EngineObjectName) : std::nullopt;
}

std::string_view VisualParams::GetUpdateState(const Context* context) const {
    for (const auto& [name, holds] : mUpdateStates)
        if (context && holds(*context)) return name;
    return STATE_NORMAL;
}
bool VisualParams::HasUpdateState(std::string_view name) const { return Find(UpdateStates, &NameStringCouple::Name, name); }

}  // namespace qd
