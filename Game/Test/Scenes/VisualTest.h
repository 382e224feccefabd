#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"

namespace qd {

class Entity;
class Layer;
class Visual;

// Shows many rotating visuals side by side, such as all hulls of a faction.
class VisualTest : public FXTestComponent {
public:
    struct Test {
        DESCRIBED_RECORD(Test)
        // the visual's folder below "GameAssets"; if empty, this place in the row stays free
        FIELD(std::string, VisualName);
        FIELD(std::string, Skin);
        DESCRIBED_END
    };
    struct TestSet {
        DESCRIBED_RECORD(TestSet)
        FIELD(std::string, Name);
        FIELD(bool, Enabled) = false;
        FIELD(std::vector<Test>, Tests);
        DESCRIBED_END
    };
    DESCRIBED(VisualTest, FXTestComponent)
    FIELD(float, Spacing) = 400;  // the distance between two visuals, which is multiplied by `Scale`
    FIELD(float, Scale) = 1;
    FIELD(float, RotationSpeed) = 60;  // degrees a second
    FIELD(float, CameraAngle) = 45;
    FIELD(std::vector<Test>, Tests);
    FIELD(std::vector<TestSet>, Sets);
    DESCRIBED_END
public:
    void Run(float dt) override;
    Vector2 SeenAt() const override;
    static size_t ColumnsFor(size_t count);
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override { return mMissing == 0 ? Loaded::YES : Loaded::NOT_YET; }
    void Cleanup() override;
private:
    void OnVisualLoaded(Ref<Entity> entity, std::string_view skin, float x, float y, int round);
    Ref<Layer> mRootEntity;
    std::vector<Ref<Visual>> mShown;
    Vector2 mSize{0};
    float mAngle = 0;
    // `mMissing`: how many objects are still loading. `mRound`: grows whenever all objects are loaded anew.
    int mMissing = 0, mRound = 0;
};

}  // namespace qd
