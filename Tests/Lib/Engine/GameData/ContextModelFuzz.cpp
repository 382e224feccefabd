// Writes, redirects, removes and binds values at random for a long time. Compares the data tree with a slow and simple
// model.
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Random.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

static constexpr int WATCHERS = 5;

// A change that both the data tree and the model make. It also describes how a watcher reacts when a value changes.
struct Action {
    enum { NOTHING, WRITE_NUMBER, WRITE_TEXT, WRITE_REDIRECT, WRITE_MAP, CLEAR, BIND, UNBIND, THROW } Kind = NOTHING;

    std::string Path;  // for BIND, the path of the watcher's container
    std::string Text;  // the text to write; for BIND, the path in brackets
    int Number = 0;    // for BIND and UNBIND, the watcher's number
};

using Reactions = std::array<Action, WATCHERS>;  // how each watcher reacts to the next change

template <class Next> static std::string Pick(Next& next, std::initializer_list<const char*> texts) {
    return texts.begin()[next() % texts.size()];
}

template <class Next> static Action MakeAction(Next& next) {
    const std::string key = Pick(next, {"x", "y", "z", "sub.x", "sub.y"}),
                      place = Pick(
                          next, {"o0", "o1", "d", "t0", "t1", "t2", "o0.link", "o1.link", "d.link", "l.0", "l.1"});
    const std::string target = Pick(next, {">/t0", ">/t1", ">!/t0", ">!/t1", ">!/t2"});
    const int number = next() % WATCHERS;
    switch (next() % 16) {
        case 0:
        case 1:
        case 2:
        case 3:
        case 4: return {Action::WRITE_NUMBER, place + "." + key, "", number};
        case 5: return {Action::WRITE_TEXT, place + "." + key, Pick(next, {"p", "q"}), 0};
        case 6: return {Action::WRITE_NUMBER, "l.NEW", "", number};
        case 7:
        case 8:
            return {Action::WRITE_REDIRECT,
                Pick(next,
                    {"o0.link", "o1.link", "d.link", "o0._inherits", "o1._inherits", "d._default", "l.NEW", "l.0"}),
                target, 0};
        case 9: return {Action::WRITE_MAP, Pick(next, {"t0", "t1", "o0.link", "d.sub", "l.0"}), "", 0};
        case 10: return {Action::CLEAR, place + "." + key, "", 0};
        case 11:
            return {Action::CLEAR,
                Pick(next,
                    {"t1", "t2", "o0.link", "o1._inherits", "d.link", "d._default", "d.sub", "l.0", "l.CLEARALL"}),
                "", 0};
        case 12:
        case 13:
        case 14: return {Action::BIND, next() % 2 ? "" : place, next() % 2 ? place + "." + key : key, number};
        default: return {next() % 4 ? Action::UNBIND : Action::THROW, "", "", number};
    }
}

// ---- The real data tree ----

class RealRun {
public:
    RealRun() {
        Context::ResetStaticDataContext();
        Context::Root().Get<ContextMapWithDefault>("d");
        Context::Root().Get<ContextList>("l");
        for (int i = 0; i < WATCHERS; ++i) mWatchers.push_back(New<Watcher>(*this, i));
    }

    ~RealRun() {
        for (const auto& watcher : mWatchers) Context::RemoveContextBinds(watcher->Binds, *watcher);
        Context::ResetStaticDataContext();
        EndFrame();
    }

    std::string Run(const Action& action, const Reactions& reactions) {
        Events.clear();
        mReactions = reactions;
        try {
            Do(action);
        } catch (const std::exception&) {
            Events += "!";
        }
        return Events + Dump(Context::Root()) + ToText(BindList::ActiveBinds - mBindsBefore);
    }

    std::string Events;

private:
    struct Watcher : Disposable, IBindable {
        Watcher(RealRun& run, int number) : Run(run), Number(number) {}

        void Bind() {
            Context::RemoveContextBinds(Binds, *this);
            if (!BindString.empty()) Context::SetContextBinds(Binds, *this, nullptr, Place, BindString);
        }

        void UpdateBind() override { Run.Tell('u', Number); }

        void RecreateBinds() override {
            Run.Tell('r', Number);
            Bind();
        }

        RealRun& Run;
        int Number;
        std::string Place, BindString;
        BoundNodes Binds;
    };

    void Tell(char what, int number) {
        Events += what + ToText(number) + ' ';
        Do(std::exchange(mReactions[number], {}));
    }

    void Do(const Action& action) {
        Context& root = Context::Root();
        switch (action.Kind) {
            case Action::NOTHING: return;
            case Action::WRITE_NUMBER: return root.SetItem(ContextPath(action.Path), action.Number);
            case Action::WRITE_TEXT:
            case Action::WRITE_REDIRECT: return root.SetItem(action.Path, action.Text);
            case Action::WRITE_MAP: return root.SetItem(action.Path, New<ContextMap>());
            case Action::CLEAR: return root.ClearData(action.Path);
            case Action::THROW: throw std::runtime_error("on purpose");
            case Action::UNBIND: mWatchers[action.Number]->BindString.clear(); return mWatchers[action.Number]->Bind();
            case Action::BIND:
                mWatchers[action.Number]->Place = action.Path;
                mWatchers[action.Number]->BindString = "[" + action.Text + "]";
                return mWatchers[action.Number]->Bind();
        }
    }

    static std::string Dump(const Context& context) {
        std::string text = "{";
        for (std::string_view key : context.Keys()) {
            const ContextValue value = context.GetRawValue(key);
            text.append(key)
                .append("=")
                .append(value.Node() ? Dump(*value.Node()->GetContext()) : ToText(value))
                .append(" ");
        }
        return text + "}";
    }

    const int mBindsBefore = BindList::ActiveBinds;
    Reactions mReactions;
    std::vector<Ref<Watcher>> mWatchers;
};

// ---- The model: each value is a node, and lists are copied before each loop ----

class ModelRun {
public:
    ModelRun() {
        Add(mRoot, "d", Make(DEFAULT));
        Add(mRoot, "l", Make(LIST));
    }

    std::string Run(const Action& action, const Reactions& reactions) {
        mEvents.clear();
        mReactions = reactions;
        if (!Do(action)) mEvents += "!";
        return mEvents + Dump(*mRoot) + ToText(mActive);
    }

private:
    enum Kind { VALUE, REDIRECT, MAP, DEFAULT, LIST };

    struct Binding {
        int Watcher;
        int Ticket;
    };

    struct Binds {
        std::vector<Binding> Bound;
        std::vector<int> Leaving;
        bool IsUpdating = false, NeedsRebind = false;
    };
    struct Node;
    using NodePtr = std::shared_ptr<Node>;

    struct Node {
        Kind Is;
        std::string Text;  // a value or the target of a redirect; numbers begin with "#"
        std::vector<std::pair<std::string, NodePtr>> Children;
        Binds Own;
        std::map<std::string, Binds> OfKey;
        // nodes for keys that don't exist yet; watchers can already be bound to them
        std::map<std::string, NodePtr> Awaited;
    };

    static NodePtr Make(Kind kind, std::string text = {}) {
        return std::make_shared<Node>(Node{kind, std::move(text), {}, {}, {}, {}});
    }

    static bool IsContainer(const NodePtr& node) { return node && node->Is >= MAP; }

    // ---- Reading ----

    static NodePtr* Own(const NodePtr& in, const std::string& key) {
        int index = 0;
        if (in->Is == LIST)
            return FromText(key, index) && index >= 0 && index < static_cast<int>(in->Children.size())
                ? &in->Children[index].second
                : nullptr;
        for (auto& [name, child] : in->Children)
            if (name == key) return &child;
        return nullptr;
    }

    NodePtr Find(const NodePtr& in, const std::string& key) {
        if (NodePtr* own = Own(in, key)) return *own;
        NodePtr* inherits = in->Is == LIST ? nullptr : Own(in, "_inherits");
        const NodePtr prototype = inherits ? Resolve(*inherits) : nullptr;
        const NodePtr inherited = IsContainer(prototype) ? Find(prototype, key) : nullptr;
        NodePtr* other = !inherited && in->Is == DEFAULT ? Own(in, "_default") : nullptr;
        return other ? *other : inherited;
    }

    NodePtr Resolve(const NodePtr& node) {
        if (node->Is != REDIRECT) return node;
        // In this test, redirects always lead to the top level.
        NodePtr* found = Own(mRoot, node->Text.substr(node->Text.find('/') + 1));
        return found ? *found : nullptr;
    }

    static std::vector<std::string> Split(const std::string& path) {
        std::vector<std::string> steps(1);
        for (char c : path)
            if (c == '.') steps.emplace_back();
            else steps.back() += c;
        return steps;
    }

    // ---- Writing: returns false if the real tree throws ----

    void Add(const NodePtr& in, const std::string& key, NodePtr node) {
        NodePtr* own = Own(in, key);
        const bool isNew = !own;
        if (own) {
            const NodePtr old = std::exchange(*own, node);
            if (in->Is == LIST) RebindAll(old);
        } else if (int index = 0;
            in->Is != LIST || !FromText(key, index) || index == static_cast<int>(in->Children.size())) {
            in->Children.emplace_back(key, node);  // in a list, only the next free index can be added
        }
        if (in->Is == DEFAULT && in->OfKey.contains(key)) Rebind(in->OfKey[key]);
        if (isNew) NotifyAwaited(in, key);
    }

    void NotifyAwaited(const NodePtr& in, const std::string& key) {
        if (const auto found = in->Awaited.extract(key)) Rebind(found.mapped()->Own);
    }

    bool Write(const std::string& path, const NodePtr& next) {
        std::vector<std::string> steps = Split(path);
        const std::string key = steps.back();
        steps.pop_back();
        NodePtr at = mRoot;
        for (const std::string& step : steps) {
            NodePtr found = Find(at, step);
            if (!found) Add(at, step, found = Make(MAP));
            else found = Resolve(found);
            if (!IsContainer(found)) return false;
            at = found;
        }
        NodePtr* present = Own(at, key);
        if (!present) return Add(at, key, next), true;
        const NodePtr old = *present;
        const bool isText = next->Is == VALUE && !next->Text.starts_with('#');
        if (old->Is == VALUE) {
            if (next->Is != MAP && old->Text.starts_with('#') == (next->Is != VALUE || isText)) return false;
            if (next->Is == VALUE) {
                if (std::exchange(old->Text, next->Text) != next->Text) Update(old);
                return true;
            }
        } else if (old->Is == REDIRECT) {
            if (next->Is == REDIRECT && old->Text[1] == next->Text[1]) {
                if (std::exchange(old->Text, next->Text) == next->Text) return true;
                return Rebind(old->Own), true;
            }
            if (next->Is == VALUE && !isText) return false;
        } else if (next->Is == VALUE) {
            return true;
        }
        Add(at, key, next);
        RebindAll(old);
        return true;
    }

    void Clear(const std::string& path) {
        std::vector<std::string> steps = Split(path);
        const std::string key = steps.back();
        steps.pop_back();
        NodePtr at = mRoot;
        for (const std::string& step : steps) {
            const NodePtr found = IsContainer(at) ? Find(at, step) : at;
            at = found ? Resolve(found) : nullptr;
            if (!at) return;
        }
        if (!IsContainer(at)) return;
        NodePtr* own = Own(at, key);
        const NodePtr old = own ? *own : nullptr;
        if (own)
            at->Children.erase(
                std::ranges::find_if(at->Children, [&](const auto& entry) { return &entry.second == own; }));
        else if (at->Is == LIST && key == "CLEARALL") at->Children.clear();
        else return;
        if (at->Is == LIST) return Rebind(at->Own);
        if (old->Is < MAP) Rebind(old->Own);
        if (at->Is == DEFAULT && at->OfKey.contains(key)) Rebind(at->OfKey[key]);
    }

    // ---- Calling watchers ----

    void Tell(char what, int watcher, const std::function<void()>& afterwards = [] {}) {
        mEvents += what + ToText(watcher) + ' ';
        if (Do(std::exchange(mReactions[watcher], {}))) afterwards();
    }

    static bool Holds(const std::vector<int>& tickets, int ticket) {
        return std::ranges::find(tickets, ticket) != tickets.end();
    }

    void Register(Binds& binds, int watcher) {
        for (const Binding& bound : binds.Bound) {
            if (bound.Watcher != watcher) continue;
            mActive += static_cast<int>(std::erase(binds.Leaving, bound.Ticket));
            return;
        }
        binds.Bound.push_back({watcher, ++mTickets});
        ++mActive;
        if (binds.IsUpdating) Tell('u', watcher);
    }

    void Leave(Binds& binds, int watcher) {
        for (const Binding& bound : binds.Bound) {
            if (bound.Watcher != watcher || Holds(binds.Leaving, bound.Ticket)) continue;
            --mActive;
            binds.Leaving.push_back(bound.Ticket);
            break;
        }
        if (!binds.IsUpdating) Forget(binds);
    }

    static void Forget(Binds& binds) {
        std::erase_if(binds.Bound, [&](const Binding& bound) { return Holds(binds.Leaving, bound.Ticket); });
        binds.Leaving.clear();
    }

    void Update(const NodePtr& node) {
        Binds& binds = node->Own;
        if (binds.IsUpdating) return;
        binds.IsUpdating = true;
        for (const Binding& bound : std::vector(binds.Bound))
            if (!Holds(binds.Leaving, bound.Ticket)) Tell('u', bound.Watcher);
        binds.IsUpdating = false;
        Forget(binds);
        if (std::exchange(binds.NeedsRebind, false)) Rebind(binds);
    }

    void Rebind(Binds& binds) {
        if (binds.IsUpdating) {
            binds.NeedsRebind = true;
            return;
        }
        for (const Binding& bound : std::vector(binds.Bound)) {
            if (std::erase_if(binds.Bound, [&](const Binding& other) { return other.Ticket == bound.Ticket; }) == 0)
                continue;
            --mActive;
            Tell('r', bound.Watcher, [&] { Bind(bound.Watcher); });
        }
    }

    void RebindAll(const NodePtr& node) {
        for (auto& [key, binds] : node->OfKey) Rebind(binds);
        if (node->Is != MAP && node->Is != DEFAULT) return Rebind(node->Own);
        for (const auto& [key, awaited] : std::map(node->Awaited)) NotifyAwaited(node, key);
        for (const auto& [key, child] : std::vector(node->Children)) RebindAll(child);
    }

    // ---- Binding ----

    void Hold(int watcher, const NodePtr& node) {
        mWatchers[watcher].Nodes.push_back(node);
        Register(node->Own, watcher);
    }

    void HoldKey(int watcher, const NodePtr& node, const std::string& key) {
        if (node->Is != DEFAULT) return;
        Register(node->OfKey[key], watcher);
        mWatchers[watcher].Nodes.push_back(node);
    }

    void Await(int watcher, const NodePtr& in, const std::string& key) {
        if (in->Is == LIST) return;
        NodePtr& awaited = in->Awaited[key];
        if (!awaited) awaited = Make(VALUE);
        Hold(watcher, awaited);
    }

    void HoldOnWay(int watcher, const NodePtr& node) {
        if (node->Is == MAP || node->Is == DEFAULT) return;
        Hold(watcher, node);
        if (!Resolve(node)) Await(watcher, mRoot, node->Text.substr(node->Text.find('/') + 1));
    }

    NodePtr StepAndBind(const NodePtr& at, const std::string& step, int watcher) {
        const NodePtr found = Find(at, step);
        if (!found) return Await(watcher, at, step), nullptr;
        HoldKey(watcher, at, step);
        HoldOnWay(watcher, found);
        const NodePtr led = Resolve(found);
        return IsContainer(led) ? led : nullptr;
    }

    void Unbind(int watcher) {
        for (const NodePtr& node : std::exchange(mWatchers[watcher].Nodes, {})) {
            Leave(node->Own, watcher);
            for (auto& [key, binds] : node->OfKey) Leave(binds, watcher);
        }
    }

    void Bind(int watcher) {
        Unbind(watcher);
        const std::string place = mWatchers[watcher].Place, path = mWatchers[watcher].Path;
        if (path.empty()) return;
        NodePtr at = mRoot;
        if (!place.empty())
            for (const std::string& step : Split(place))
                if (at) at = StepAndBind(at, step, watcher);
        std::vector<std::string> steps = Split(path);
        const std::string key = steps.back();
        steps.pop_back();
        for (const std::string& step : steps)
            if (at) at = StepAndBind(at, step, watcher);
        for (const NodePtr first = at; at;) {
            NodePtr* own = Own(at, key);
            const bool isThere = own;
            if (own) {
                const NodePtr found = *own;
                HoldKey(watcher, at, key);
                HoldOnWay(watcher, found);
                const NodePtr led = Resolve(found);
                if (led && (led->Is == VALUE || led->Is == LIST)) return Hold(watcher, led);
            } else if (at == first) {
                Await(watcher, at, key);
            }
            NodePtr* inherits = at->Is == LIST ? nullptr : Own(at, "_inherits");
            if (!inherits && at == first) Await(watcher, at, "_inherits");
            if (!inherits && !isThere && at != first) Await(watcher, at, key);
            if (!inherits) return;
            const NodePtr prototype = *inherits;
            HoldOnWay(watcher, prototype);
            const NodePtr led = Resolve(prototype);
            at = IsContainer(led) ? led : nullptr;
        }
    }

    bool Do(const Action& action) {
        switch (action.Kind) {
            case Action::NOTHING: return true;
            case Action::WRITE_NUMBER: return Write(action.Path, Make(VALUE, "#" + ToText(action.Number)));
            case Action::WRITE_TEXT: return Write(action.Path, Make(VALUE, action.Text));
            case Action::WRITE_REDIRECT: return Write(action.Path, Make(REDIRECT, action.Text));
            case Action::WRITE_MAP: return Write(action.Path, Make(MAP));
            case Action::CLEAR: return Clear(action.Path), true;
            case Action::THROW: return false;
            case Action::UNBIND: mWatchers[action.Number].Path.clear(); return Unbind(action.Number), true;
            case Action::BIND:
                mWatchers[action.Number].Place = action.Path;
                mWatchers[action.Number].Path = action.Text;
                return Bind(action.Number), true;
        }
        return true;
    }

    static std::string Dump(const Node& node) {
        std::string text = "{";
        int index = 0;
        for (const auto& [key, child] : node.Children) {
            text += (node.Is == LIST ? ToText(index++) : key) + "=";
            text += (child->Is >= MAP ? Dump(*child) : child->Text.substr(child->Text.starts_with('#'))) + " ";
        }
        return text + "}";
    }

    struct Watcher {
        std::string Place, Path;
        std::vector<NodePtr> Nodes;
    };

    const NodePtr mRoot = Make(MAP);
    std::array<Watcher, WATCHERS> mWatchers;
    Reactions mReactions;
    std::string mEvents;
    int mActive = 0;
    int mTickets = 0;
};

template <class Next> static void RunBoth(int actions, Next next) {
    CapturedLog log;
    RealRun real;
    ModelRun model;
    for (int i = 0; i < actions && !testing::Test::HasFailure(); ++i) {
        const Action action = MakeAction(next);
        Reactions reactions;
        for (Action& reaction : reactions)
            if (next() % 4 == 0) reaction = MakeAction(next);
        const std::string before = real.Run({}, {});
        ASSERT_EQ(real.Run(action, reactions), model.Run(action, reactions))
            << "action " << i << ": " << action.Kind << " " << action.Path << " " << action.Text << " " << action.Number
            << "\nbefore: " << before;
    }
}

TEST(ContextModel, DataTreeMatchesASimpleModel) {
    for (uint64_t seed = 1; seed <= 10 && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + ToText(seed));
        Random random(seed);
        RunBoth(1000, [&] { return random.Next() >> 8; });
    }
}

FUZZ(ContextModel) {
    RunBoth(200, [&] {
        const uint32_t byte = bytes.empty() ? 0 : bytes.front();
        if (!bytes.empty()) bytes = bytes.subspan(1);
        return byte;
    });
}

}  // namespace qd
