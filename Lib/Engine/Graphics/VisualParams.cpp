/*
 * Prepares the visual data of one kind of entity, then answers which picture or model belongs to a
 * state and a skin. `OnInit` has to run first for `GetUpdateState`, the bind string, the group
 * list and the hit mask, since it fills what they return. Model lookups go by name from state to
 * mesh to skin. They are linear searches in which the first match wins, and the pointers they
 * return lead into the lists, so they hold only while those lists stay unchanged.
 */
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Lib/Core/Data/ImageProcessing.h"
#include "Platform/Base/TypeInfo.h"
#include <algorithm>

namespace qd {

DESCRIBE_RECORD(StateParams)
DESCRIBE_RECORD(SkinParams)
DESCRIBE_RECORD(MeshParams)
DESCRIBE_RECORD(MeshStateParams)
DESCRIBE_RECORD(HighResTextureCrunchedParams)
DESCRIBE_RECORD(MaterialSkinCrunchedParams)
DESCRIBE_RECORD(MeshCrunchedParams)
DESCRIBE_RECORD(CrunchedDataParams)
DESCRIBE_RECORD(Dummy)
DESCRIBE_RECORD(VisualParams::NameStringCouple)
DESCRIBE(VisualParams)

template <class T> static const T* Find(const std::vector<T>& list, std::string T::* key, std::string_view value) {
    auto found = std::ranges::find(list, value, key);
    return found == list.end() ? nullptr : &*found;
}

const MaterialSkinCrunchedParams* CrunchedDataParams::Find(std::string_view model, std::string_view skin) const {
    // The qualified name is needed because the member `Find` hides the free function here.
    const MeshCrunchedParams* mesh = qd::Find(Meshes, &MeshCrunchedParams::EngineObjectName, model);
    return mesh ? qd::Find(mesh->Skins, &MaterialSkinCrunchedParams::SkinName, skin) : nullptr;
}

void VisualParams::OnInit() {
    // A second pass would append the update states, binds and mask pixels again.
    if (std::exchange(mIsReady, true)) return;  // each user of the template file calls `OnInit`
    // A lookup by name gives the first entry, so a different address means that an earlier state
    // has the same name. The duplicate is only reported and stays in the list.
    for (const qd::StateParams& state : StateParams)
        if (GetStateParams(state.Name) != &state) {
            log.Info("Duplicate state key detected: ", state.Name);
            log.Remote("ERROR.VisualParams.OnAfterDeserialize", "Duplicate state key detected");
        }
    for (const MeshStateParams& state : MeshStates)
        if (!state.MeshName.empty() && !GetMeshParamsForName(state.MeshName))
            log.Error("State [", state.State, "] links to MeshName [", state.MeshName, "] which doesn't exist in ",
                ResourceName);
    for (const NameStringCouple& state : UpdateStates) {
        const Expression& expression = ExpressionManager::Inst().Lookup(state.Value);
        // Keeps a view of the name inside `UpdateStates`, so that list must not change afterwards.
        mUpdateStates.emplace_back(state.Name, &expression);
        mBindString += expression.Binds;
    }
    mGroupList = FxGroups.GroupList();
    if (!HitMaskTexture.empty()) ReadHitMask();
}

void VisualParams::ReadHitMask() {
    Image image;
    // If the picture can't be read, the mask stays empty and its size 0 by 0.
    if (!ImageProcessing::ReadBuiltInImage(HitMaskTexture, image)) return;
    mHitMaskWidth = image.Width;
    mHitMaskHeight = image.Height;
    // Rows are stored from the bottom up, so pixel (x, y) lands at (Height - 1 - y) * Width + x.
    // In a picture 2 wide and 3 high, (0, 0) goes to index 4. A pixel counts as solid from an
    // alpha of 128.
    for (int y = image.Height - 1; y >= 0; --y)
        for (int x = 0; x < image.Width; ++x) mHitMask.push_back(image.At(x, y)[3] >= 128);
}

const StateParams* VisualParams::GetStateParams(std::string_view name) const {
    return Find(StateParams, &qd::StateParams::Name, name);
}

const MeshParams* VisualParams::GetMeshParamsForName(std::string_view name) const {
    return Find(Meshes, &MeshParams::Name, name);
}

const MeshStateParams* VisualParams::GetMeshStateParams(std::string_view state) const {
    return Find(MeshStates, &MeshStateParams::State, state);
}

const MeshParams* VisualParams::GetMeshParamsForState(std::string_view state) const {
    const MeshStateParams* found = GetMeshStateParams(state);
    // Null both for an unknown state and for one that deliberately shows no model.
    return found && !found->MeshName.empty() ? GetMeshParamsForName(found->MeshName) : nullptr;
}

static const SkinParams* SkinOf(const MeshParams* mesh, std::string_view skin) {
    return mesh ? Find(mesh->Skins, &SkinParams::SkinName, skin) : nullptr;
}

const SkinParams* VisualParams::GetMeshSkinParamsForState(std::string_view state, std::string_view skin) const {
    return SkinOf(GetMeshParamsForState(state), skin);
}

const SkinParams* VisualParams::GetMeshSkinParamsForName(std::string_view mesh, std::string_view skin) const {
    return SkinOf(GetMeshParamsForName(mesh), skin);
}

Vector3 VisualParams::GetExportServerSlotPos(const Vector3& slotPos) {
    constexpr float SERVER_UNITS = 0.89575565f;
    // A quarter turn in the x-y plane with scaling, while z keeps its value: (10, 20, 5) becomes
    // about (-17.92, 8.96, 5).
    return {-SERVER_UNITS * slotPos.y, SERVER_UNITS * slotPos.x, slotPos.z};
}

std::optional<std::string_view> VisualParams::GetState(std::string_view label, std::string_view skin) const {
    // Without mesh states the entity consists of pictures. The result may then be the caller's own
    // `label`, so it lives no longer than that text.
    if (MeshStates.empty()) return GetStateParams(label) ? label : BLANK;
    const MeshParams* mesh = GetMeshParamsForState(label);
    if (!mesh || mesh->Skins.empty()) return {};
    const SkinParams* found = Find(mesh->Skins, &SkinParams::SkinName, skin);
    // A missing skin is logged even if the fallback entry then supplies a model. If that is
    // missing as well, there is no value.
    if (!found) {
        log.Error("Trying to access skin [", skin, "] for state [", label, "] which doesn't exist, ", ResourceName);
        found = Find(mesh->Skins, &SkinParams::SkinName, "");
    }
    return found ? std::optional<std::string_view>(found->EngineObjectName) : std::nullopt;
}

std::string_view VisualParams::GetUpdateState(const Context* context) const {
    // The order of `UpdateStates` sets the priority when several conditions hold. Without a
    // context no condition is tested, and the result is the normal state.
    for (const auto& [name, expression] : mUpdateStates)
        if (context && expression->Holds(*context)) return name;
    return STATE_NORMAL;
}

bool VisualParams::HasUpdateState(std::string_view name) const {
    // Searches the configured list, not the one built by `OnInit`, so the normal state counts only
    // if it is listed there.
    return Find(UpdateStates, &NameStringCouple::Name, name);
}

}  // namespace qd
