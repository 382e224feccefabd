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

// The picture of one state: a container of sprites, or a single sprite.
struct StateParams {
    DESCRIBED_RECORD(StateParams)
    enum class StateType { Container, Display };
    FIELD(std::string, Name);
    FIELD(StateType, Type) = StateType::Container;
    FIELD(DisplayParams, Display);
    FIELD(ContainerParams, Container);
    DESCRIBED_END
};

// A model with a look for each skin. A look without a name is used for all other skins.
struct SkinParams {
    DESCRIBED_RECORD(SkinParams)
    FIELD(std::string, SkinName);
    FIELD(std::string, EngineObjectName);  // the model's address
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
    FIELD(std::string, MeshName);  // empty: nothing is shown
    DESCRIBED_END
};

// Sharper textures for a model with a certain skin. They load after the model.
struct HighResTextureCrunchedParams {
    DESCRIBED_RECORD(HighResTextureCrunchedParams)
    FIELD(std::string, SceneObjectName);  // the object below the model's root that has the material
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
    FIELD(std::string, EngineObjectName);  // the model's address
    FIELD(std::vector<MaterialSkinCrunchedParams>, Skins);
    DESCRIBED_END
};
struct CrunchedDataParams {
    DESCRIBED_RECORD(CrunchedDataParams)
    FIELD(std::vector<MeshCrunchedParams>, Meshes);
    DESCRIBED_END
    // null when there are no such materials
    const MaterialSkinCrunchedParams* Find(std::string_view model, std::string_view skin) const;
};

// A place on the visual for effects and weapons.
struct Dummy {
    DESCRIBED_RECORD(Dummy)
    FIELD(std::string, Name);
    FIELD(Vector3, Position);
    FIELD(float, Radius) = 0;
    FIELD(std::string, MeshName);
    FIELD(std::string, SkinName);
    DESCRIBED_END
};

// What a visual shows in each state, with either pictures or models. All visuals of the same kind share this record.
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
    FIELD(std::string, Viewport);  // the viewport of its models
    FIELD(std::vector<MeshParams>, Meshes);
    FIELD(std::vector<MeshStateParams>, MeshStates);
    FIELD(std::vector<qd::StateParams>, StateParams);
    FIELD(std::vector<NameStringCouple>, UpdateStates);  // the first entry whose condition holds is used
    FIELD(std::vector<Dummy>, Dummies);
    FIELD(FxGroupsParams, FxGroups);
    FIELD(Vector2, HotSpot);
    FIELD(std::string, HitMaskTexture);  // a picture whose transparent parts can't be hit
    DESCRIBED_END

    static constexpr std::string_view STATE_NORMAL = "normal";
    static constexpr std::string_view BLANK = "BLANK";  // used instead of an address if nothing is to be shown

    void OnInit() override;
    const qd::StateParams* GetStateParams(std::string_view name) const;  // null when there is no such state
    const MeshParams* GetMeshParamsForState(std::string_view state) const;
    const MeshParams* GetMeshParamsForName(std::string_view name) const;
    const MeshStateParams* GetMeshStateParams(std::string_view state) const;
    const SkinParams* GetMeshSkinParamsForState(std::string_view state, std::string_view skin) const;
    const SkinParams* GetMeshSkinParamsForName(std::string_view mesh, std::string_view skin) const;
    // For models, the address of the model, or nothing if the state has none. For pictures, the name of the state, or
    // `BLANK` if the state has no picture.
    std::optional<std::string_view> GetState(std::string_view label, std::string_view skin) const;
    std::string_view GetUpdateState(const Context* context) const;
    bool HasUpdateState(std::string_view name) const;
    const std::string& GetBindString() const { return mBindString; }
    // Makes the display of a state as soon as all its pictures have loaded, unless the target of `onLoaded` has been
    // disposed by then. `onLoaded` is called once: with null when the record has neither that state nor "normal".
    using DisplayCall = CallWith<Ref<GfxDisplay>>;
    void CreateInstance(std::string_view state, const Ref<DisplayCall>& onLoaded) const;
    // the groups of effects, including those of other templates
    const std::vector<FxGroupParams>& GroupList() const { return mGroupList; }
    // converts a position to the coordinates of the battle servers
    static Vector3 GetExportServerSlotPos(const Vector3& slotPos);

    // One byte per pixel, which is 1 where the picture can be hit. The rows begin at the bottom.
    const std::vector<uint8_t>& HitMask() const { return mHitMask; }
    int HitMaskWidth() const { return mHitMaskWidth; }
    int HitMaskHeight() const { return mHitMaskHeight; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<VisualParams>();
    void ReadHitMask();
    std::string mBindString;  // the values on which its conditions depend
    std::vector<std::pair<std::string_view, const Expression*>> mUpdateStates;
    std::vector<FxGroupParams> mGroupList;
    std::vector<uint8_t> mHitMask;
    int mHitMaskWidth = 0, mHitMaskHeight = 0;
    bool mIsReady = false;
};

}  // namespace qd
