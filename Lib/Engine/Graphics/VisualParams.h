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

// What shows one state: a container of sprites, or one sprite.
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

// Sharper textures for a model in one skin, which load after it.
struct HighResTextureCrunchedParams {
    DESCRIBED_RECORD(HighResTextureCrunchedParams)
    FIELD(std::string, SceneObjectName);  // below the model's root; has the material
    FIELD(std::string, TextureSlotName);  // such as "_MainTex"
    FIELD(std::string, Url);
    FIELD(std::string, BatchingMaterialID);  // all with the same one share their material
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
    // null when there are none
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

// What a visual shows in which state. It has either pictures or models. All visuals of a kind share the one record.
class VisualParams : public EntityParams {
    DESCRIBED(VisualParams, EntityParams)
public:
    struct NameStringCouple {  // a state, and the condition under which its container shows it
        DESCRIBED_RECORD(NameStringCouple)
        FIELD(std::string, Name);
        FIELD(std::string, Value);
        DESCRIBED_END
    };
    FIELD(CrunchedDataParams, CrunchedData);
    FIELD(std::string, Viewport);  // of its models
    FIELD(std::vector<MeshParams>, Meshes);
    FIELD(std::vector<MeshStateParams>, MeshStates);
    FIELD(std::vector<qd::StateParams>, StateParams);
    FIELD(std::vector<NameStringCouple>, UpdateStates);  // the first whose condition holds counts
    FIELD(std::vector<Dummy>, Dummies);
    FIELD(FxGroupsParams, FxGroups);
    FIELD(Vector2, HotSpot);
    FIELD(std::string, HitMaskTexture);  // a picture: what is transparent isn't hit
    DESCRIBED_END

    static constexpr std::string_view STATE_NORMAL = "normal";
    static constexpr std::string_view BLANK = "BLANK";  // instead of an address: nothing is shown

    void OnInit() override;
    const qd::StateParams* GetStateParams(std::string_view name) const;  // null when there is none
    const MeshParams* GetMeshParamsForState(std::string_view state) const;
    const MeshParams* GetMeshParamsForName(std::string_view name) const;
    const MeshStateParams* GetMeshStateParams(std::string_view state) const;
    const SkinParams* GetMeshSkinParamsForState(std::string_view state, std::string_view skin) const;
    const SkinParams* GetMeshSkinParamsForName(std::string_view mesh, std::string_view skin) const;
    // The model's address, or the picture's state; `BLANK` for a state without a picture, nothing for one without a
    // model.
    std::optional<std::string_view> GetState(std::string_view label, std::string_view skin) const;
    std::string_view GetUpdateState(const Context* context) const;
    bool HasUpdateState(std::string_view name) const;
    const std::string& GetBindString() const { return mBindString; }
    // Makes the display of a state as soon as all its pictures have loaded, unless the target of `onLoaded` has been
    // disposed by then. `onLoaded` is called once: with null when the record has neither that state nor "normal".
    using DisplayCall = CallWith<Ref<GfxDisplay>>;
    void CreateInstance(std::string_view state, const Ref<DisplayCall>& onLoaded) const;
    const std::vector<FxGroupParams>& GroupList() const { return mGroupList; }  // of all its effects
    static Vector3 GetExportServerSlotPos(const Vector3& slotPos);              // in the coordinates of battle servers

    // One byte per pixel, which is 1 where the picture can be hit. The rows begin at the bottom.
    const std::vector<uint8_t>& HitMask() const { return mHitMask; }
    int HitMaskWidth() const { return mHitMaskWidth; }
    int HitMaskHeight() const { return mHitMaskHeight; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<VisualParams>();
    void ReadHitMask();
    std::string mBindString;  // what its conditions depend on
    std::vector<std::pair<std::string_view, const Expression*>> mUpdateStates;
    std::vector<FxGroupParams> mGroupList;
    std::vector<uint8_t> mHitMask;
    int mHitMaskWidth = 0, mHitMaskHeight = 0;
    bool mIsReady = false;
};

}  // namespace qd
