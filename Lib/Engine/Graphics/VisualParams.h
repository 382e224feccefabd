#pragma once
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/FxGroupParams.h"
#include "Platform/Base/Call.h"
#include "Platform/Images/Image.h"
#include <optional>

namespace qd {

class GfxDisplay;

// What an entity shows in one of its states: a group of sprites, or a single one.
struct StateParams {
    DESCRIBED_RECORD(StateParams)
    enum class StateType { Container, Display };
    FIELD(std::string, Name);
    FIELD(StateType, Type) = StateType::Container;
    FIELD(DisplayParams, Display);
    FIELD(ContainerParams, Container);
    DESCRIBED_END
};

// A model and its look with a certain skin. If `SkinName` is empty, this is used for all skins that have no entry.
struct SkinParams {
    DESCRIBED_RECORD(SkinParams)
    FIELD(std::string, SkinName);
    FIELD(std::string, EngineObjectName);  // the file of the model
    DESCRIBED_END
};
struct MeshParams {
    DESCRIBED_RECORD(MeshParams)
    FIELD(std::string, Name);
    FIELD(std::vector<SkinParams>, Skins);
    DESCRIBED_END
};
struct MeshStateParams {
    DESCRIBED_RECORD(MeshStateParams)
    FIELD(std::string, State);
    FIELD(std::string, MeshName);  // if empty, nothing is shown
    DESCRIBED_END
};

// High-resolution textures for a model with a certain skin, which are loaded after the model.
struct HighResTextureCrunchedParams {
    DESCRIBED_RECORD(HighResTextureCrunchedParams)
    FIELD(std::string, SceneObjectName);  // the part of the model that uses the material
    FIELD(std::string, TextureSlotName);  // the name of the texture in the material, such as "_MainTex"
    FIELD(std::string, Url);
    FIELD(std::string, BatchingMaterialID);  // models with the same id share their material
    DESCRIBED_END
};
struct MaterialSkinCrunchedParams {
    DESCRIBED_RECORD(MaterialSkinCrunchedParams)
    FIELD(std::string, SkinName);
    FIELD(std::vector<HighResTextureCrunchedParams>, HighResTextures);
    DESCRIBED_END
};
struct MeshCrunchedParams {
    DESCRIBED_RECORD(MeshCrunchedParams)
    FIELD(std::string, EngineObjectName);  // the file of the model
    FIELD(std::vector<MaterialSkinCrunchedParams>, Skins);
    DESCRIBED_END
};
struct CrunchedDataParams {
    DESCRIBED_RECORD(CrunchedDataParams)
    FIELD(std::vector<MeshCrunchedParams>, Meshes);
    DESCRIBED_END
    // Null if the model has no high-resolution textures for this skin.
    const MaterialSkinCrunchedParams* Find(std::string_view model, std::string_view skin) const;
};

// A named position for effects and weapons.
struct Dummy {
    DESCRIBED_RECORD(Dummy)
    FIELD(std::string, Name);
    FIELD(Vector3, Position);
    FIELD(float, Radius) = 0;
    FIELD(std::string, MeshName);
    FIELD(std::string, SkinName);
    DESCRIBED_END
};

// What entities of one kind show in each of their states: pictures or models.
class VisualParams : public EntityParams {
    DESCRIBED(VisualParams, EntityParams)
public:
    struct NameStringCouple {  // a state, and the condition for showing it
        DESCRIBED_RECORD(NameStringCouple)
        FIELD(std::string, Name);
        FIELD(std::string, Value);
        DESCRIBED_END
    };
    FIELD(CrunchedDataParams, CrunchedData);
    FIELD(std::string, Viewport);  // the viewport in which models are shown
    FIELD(std::vector<MeshParams>, Meshes);
    FIELD(std::vector<MeshStateParams>, MeshStates);
    FIELD(std::vector<qd::StateParams>, StateParams);
    FIELD(std::vector<NameStringCouple>, UpdateStates);  // the first entry whose condition is met decides the state
    FIELD(std::vector<Dummy>, Dummies);
    FIELD(FxGroupsParams, FxGroups);
    FIELD(Vector2, HotSpot);
    FIELD(std::string, HitMaskTexture);  // the entity can't be hit where this picture is transparent
    DESCRIBED_END

    static constexpr std::string_view STATE_NORMAL = "normal";
    static constexpr std::string_view BLANK = "BLANK";  // stands for an empty picture

    void OnInit() override;
    const qd::StateParams* GetStateParams(std::string_view name) const;  // null if there is no such state
    const MeshParams* GetMeshParamsForState(std::string_view state) const;
    const MeshParams* GetMeshParamsForName(std::string_view name) const;
    const MeshStateParams* GetMeshStateParams(std::string_view state) const;
    const SkinParams* GetMeshSkinParamsForState(std::string_view state, std::string_view skin) const;
    const SkinParams* GetMeshSkinParamsForName(std::string_view mesh, std::string_view skin) const;
    // If the entity has models, returns the file of the model for the state `label`, or no value if there is none. If
    // the entity consists of pictures, returns `label`, or `BLANK` if there is no such state.
    std::optional<std::string_view> GetState(std::string_view label, std::string_view skin) const;
    std::string_view GetUpdateState(const Context* context) const;
    bool HasUpdateState(std::string_view name) const;
    const std::string& GetBindString() const { return mBindString; }
    // Loads all pictures of a state, and passes the display that shows them to `onLoaded`. If there is no such state,
    // the state "normal" is used. If that is missing, too, `onLoaded` receives null.
    using DisplayCall = CallWith<Ref<GfxDisplay>>;
    void CreateInstance(std::string_view state, const Ref<DisplayCall>& onLoaded) const;
    // includes the groups of effects from other template files
    const std::vector<FxGroupParams>& GroupList() const { return mGroupList; }
    // Converts a position to the coordinates that battle servers use.
    static Vector3 GetExportServerSlotPos(const Vector3& slotPos);

    // One byte for each pixel, which is 1 where the picture can be hit. The lowest row comes first.
    const std::vector<uint8_t>& HitMask() const { return mHitMask; }
    int HitMaskWidth() const { return mHitMaskWidth; }
    int HitMaskHeight() const { return mHitMaskHeight; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<VisualParams>();
    void ReadHitMask();
    std::string mBindString;  // lists the values that the conditions read
    std::vector<std::pair<std::string_view, const Expression*>> mUpdateStates;
    std::vector<FxGroupParams> mGroupList;
    std::vector<uint8_t> mHitMask;
    int mHitMaskWidth = 0, mHitMaskHeight = 0;
    bool mIsReady = false;
};

}  // namespace qd
