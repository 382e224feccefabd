#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

// Returns a new data tree with everything that a path can meet, including references in a circle.
static Context& FreshRoot() {
    Context::ResetStaticDataContext();
    Context& root = Context::Root();
    root.SetItem("a.b", 5);
    root.SetItem("a.t", "[b] [c:U] [t]");
    root.SetItem("a._inherits", ">!/d");
    root.SetItem("a.up", ">/a");
    root.Get<ContextMapWithDefault>("d")->SetItem("_default", ">/a.b");
    root.Get<ContextList>("l")->SetItem("NEW", ">!/a");
    root.Get<ContextStaticStringList>("s", "s", 1)->SetItem("NEW", "3");
    return root;
}

FUZZ(ContextPath) {  // one path on each line
    const CapturedLog log;
    Context& root = FreshRoot();
    for (std::string_view rest = TextOf(bytes); !rest.empty();) {
        const std::string path(rest.substr(0, rest.find('\n')));
        rest.remove_prefix(std::min(rest.size(), path.size() + 1));
        const ContextPath kept(path);
        EXPECT_EQ(root.Item(path), root.Item(kept));
        EXPECT_EQ(root.Exists(path), root.Exists(kept));
        try {
            root.SetItem(path, 7);
        } catch (const std::exception&) {}
        try {
            root.Get(path);
        } catch (const std::exception&) {}
        EXPECT_EQ(root.GetValueOrElse(path, 0), root.GetValueOrElse(kept, 0));
        root.ClearData(path);
    }
}

struct QuietBindable : ZelObject, IBindable {
    void UpdateBind() override {}

    void RecreateBinds() override {}
};

FUZZ(ContextTemplate) {
    const CapturedLog log;
    Context& root = FreshRoot();
    const std::string text(TextOf(bytes));
    root.SetItem("a.c", text);  // so that the text can refer to itself
    std::string expanded;
    // Some formats don't accept this value.
    try {
        root.Exists("a")->AppendProcessed(expanded, text);
    } catch (const std::exception&) {}
    const auto bindable = New<QuietBindable>();
    BoundNodes binds;
    Context::SetContextBinds(binds, *bindable, &root, "a", text);
    Context::RemoveContextBinds(binds, *bindable);
    EXPECT_EQ(Context::Root().Process(text.substr(0, text.find('['))), text.substr(0, text.find('[')));
}

FUZZ(ContextRecord) {
    const CapturedLog log;
    Reader reader(TextOf(bytes));
    Ref<Context> root;
    reader.SerializeClass(root);
    if (reader.HasFailed() || !root) return;
    Writer first, second;  // what was read must give the same bytes when it is written, read and written again
    first.SerializeClass(root);
    Reader again(first.Bytes());
    again.SerializeClass(root);
    second.SerializeClass(root);
    EXPECT_EQ(first.Bytes(), second.Bytes()) << again.Problem();
}

}  // namespace qd
