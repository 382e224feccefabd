#include "Game/UIControllers/Common/MysteryBoxTable.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct Rows : IZelTableDataView {
    void AddItem(Value item) override {
        const auto* held = item.Object<MysteryBoxTableItem>();
        Shown += (held ? held->Item.ItemType : "(" + std::string(item.Text()) + ")") + " ";
        ++mCount;
    }

    int Count() const override { return 0; }

    Value GetItem(int) const override { return {}; }

    std::string Shown;
    int mCount = 0;
};

}  // namespace

TEST(MysteryBoxTable, ShowsTitlesOnlyIfThereAreSeveralGroups) {
    Context::Init();
    for (const char* key : {"Always", "FirstGroup", "RemainingGroup"})
        Context::Root().SetItem(std::string("objects.box.contents") + key + "Subtitle", key);
    const auto item = [](const char* type, int group) {
        return MysteryBoxItemData{type, std::string("objects.") + type, 1, 1, group};
    };

    const struct {
        std::vector<MysteryBoxItemData> Always, Random;
        const char* Shown;
    } ROWS[] = {
        {{item("a", 0)}, {item("b", 1), item("c", 2), item("d", 1)}, "(Always) a (FirstGroup) b d (RemainingGroup) c "},
        {{}, {item("b", 1), item("c", 3), item("d", 2), item("e", 3)},
            "(FirstGroup) b (RemainingGroup) d (RemainingGroup) c e "},
        {{}, {item("b", 3), item("c", 3)}, "b c "},
        {{item("a", 0)}, {}, "a "},
        {{item("a", 0)}, {item("b", 1)}, "(Always) a (FirstGroup) b "},
    };

    World world;
    for (const auto& row : ROWS) {
        auto& table = New<SceneObject>("table")->Add<DynamicZelTableComponent>();
        const auto rows = New<Rows>();
        table.SetData(rows);
        MysteryBoxUtils::PopulateItemsTable({"box", "a", row.Always, row.Random}, table, nullptr);
        EXPECT_EQ(rows->Shown, row.Shown);
    }
}

}  // namespace qd
