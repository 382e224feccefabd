// For each item, finds the stats that apply only under a condition, and the hidden equipment that comes with the item.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

using CategoriesByPath = std::map<std::string, std::string, std::less<>>;

// Null stands both for an empty id and for an id that no object has, so callers can pass a text
// that the item may lack and need only one test.
static Context* FindObject(std::string_view id) {
    return id.empty() ? nullptr : Context::Root().Exists("objects." + std::string(id));
}

// ---- Stats under a condition ----

// Collects an item's conditional stats, also those in its containers. If a popup shows several of them as one group,
// only the group is added.
class TriggeredStats {
public:
    // Keeps references to the id and the item, so both must outlive this object.
    TriggeredStats(DefinitionBuild& build, const std::string& id, Context& item)
        : mBuild(build), mId(id), mItem(item), mIgnoredText(TextIn(item, "ignoreStatsStrings")),
          mIgnored(Split(mIgnoredText, ',')) {
        // Copies the names, because Add writes lists into the same item while Walk is still going
        // through its keys.
        for (std::string_view key : item.Keys()) mKeys.emplace_back(key);
    }

    // Can be called again for another object, such as the stacking effect. The item's own keys
    // lead the walk at the top level even then, and a group added by one call isn't added by the
    // next, whatever the list.
    void Collect(const Context& from, std::string_view list, const CategoriesByPath& categories) {
        mDescents = 0;
        Walk(from, mKeys, "", list, categories);
    }
private:
    // Limits the number of containers that one Collect enters, side by side as well as nested; it
    // is not a depth.
    static constexpr int DESCENTS_MAX = 10;

    // `before` is the path of the container with a dot at its end. A key "b" inside "a" is thus
    // looked up among the categories as "a.b", while `from` is asked for "b" alone.
    void Walk(const Context& from, const std::vector<std::string>& keys, const std::string& before,
        std::string_view list, const CategoriesByPath& categories) {
        for (const std::string& key : keys) {
            const std::string path = before + key;
            const Ref<Context> inner = from.Exists(key);
            if (inner && CanContainConditionalStats(path)) {
                // The eleventh container is reported and ends only this level. The levels above go
                // on with their next keys, and a further container there is reported again.
                if (++mDescents > DESCENTS_MAX)
                    return mBuild.Report(mId, "its stats lie in more than 10 containers", key);
                std::vector<std::string> innerKeys;
                for (std::string_view innerKey : inner->Keys()) innerKeys.emplace_back(innerKey);
                Walk(*inner, innerKeys, path + ".", list, categories);
            } else if (!inner && from.GetValueOrElse(key, 0.0f) != 0 && CanDependOnCondition(path)) {
                // Only a plain value other than 0 gets here, so a stat that is set to 0 counts as
                // absent.
                Add(path, list, categories);
            }
        }
    }

    void Add(const std::string& path, std::string_view list, const CategoriesByPath& categories) {
        const auto category = categories.find(path);
        // The ignored names are compared with the stat's own category, before a group takes its
        // place. Ignoring one stat therefore doesn't hide its group if another stat of the group
        // is present.
        if (category == categories.end() || std::ranges::find(mIgnored, category->second) != mIgnored.end()) return;
        std::string_view stat = category->second;
        if (const auto* group = mBuild.Store().StatOverflowPopupData().GetOverflowDataFromSingleStat(stat, true)) {
            stat = group->StatKey;
            if (std::ranges::find(mGroups, stat) != mGroups.end()) return;
            mGroups.push_back(stat);
        }
        mItem.Get<ContextList>(list)->SetItem("NEW", fmt::format(">!/dialog.statsCategories.{}", stat));
    }

    DefinitionBuild& mBuild;
    const std::string& mId;
    Context& mItem;
    // mIgnored holds views into this text, so the text has to be declared, and thereby
    // initialised, before it.
    const std::string mIgnoredText;
    const std::vector<std::string_view> mIgnored;
    std::vector<std::string> mKeys;
    std::vector<std::string_view> mGroups;
    int mDescents = 0;
};

// Stores the key of the text that names the item's boost category. The definition of the category contains this key in
// the form "[/s.KEY]".
static void NameBoostCategory(Context& item) {
    const std::string type = TextIn(item, "boostCategoryType");
    std::string name = type.empty() ? "" : Context::Root().GetValueOrElse("damageTypes." + type + ".statString", "");
    // "[/s.ABC]" has 8 characters, 4 before the key and 1 after it, so substr(4, 3) leaves "ABC".
    // A text in another form is stored as it is.
    if (name.starts_with("[/s.") && name.ends_with(']')) name = name.substr(4, name.size() - 5);
    if (!name.empty()) item.SetItem("boostCategoryTypeString", name);
}

// Reads a trigger's remarks, which are separated by commas. A number is the share of its health that a ship must lose
// before the trigger begins to work. "stacks:3" means that the trigger can work up to three times at once.
static int ReadEffectOptions(DefinitionBuild& build, const std::string& id, Context& trigger) {
    const std::string remarks = TextIn(trigger, "remarks");
    // `place` counts each remark, not only the numbers. With "0.25,0.5" a HEALTHLOST trigger gets
    // 25 under number 0 and 50 under number 1; with "stacks:3,0.5" the 50 is also stored under
    // number 1.
    int place = 0, stacks = 1;
    for (std::string_view remark : Split(remarks, ',')) {
        float part = 0;
        if (TextIn(trigger, "triggerType") == "HEALTHLOST" && ReadNumber(remark, part))
            trigger.SetItem(fmt::format("HEALTHLOST_activationThreshold{}", place), part * 100);
        ++place;
        const size_t colon = remark.find(':');
        if (colon != std::string_view::npos && EqualIgnoringCase(remark.substr(0, colon), "stacks")
            && !ReadNumber(remark.substr(colon + 1), stacks))
            build.Report(
                id, fmt::format("its trigger says '{}', which is no number of stacks", remark), "conditionalTrigger");
    }
    return stacks;
}

// ---- Hidden equipment ----

static void LinkHidden(DefinitionBuild& build, Context& item, bool isInSlots) {
    const std::string text = TextIn(item, isInSlots ? "hiddenSlotEquipment" : "hiddenConditionalEquipment");
    const std::string_view redirects = isInSlots ? "hiddenSlotEquipmentRedirects"
                                                 : "hiddenConditionalEquipmentRedirects";
    const bool isHull = TextIn(item, "tag") == "Hull";
    std::map<std::string, std::vector<std::string>> byTrigger;
    std::string first;
    for (std::string_view part : Split(text, ';')) {
        const size_t colon = part.find(':');
        // A part for a slot has its id after the first colon and is skipped without one. In the
        // other list the whole part is the id.
        if (isInSlots && colon == std::string_view::npos) continue;
        const std::string id(isInSlots ? part.substr(colon + 1) : part);
        const Context* hidden = FindObject(id);
        if (!hidden) continue;
        // The first piece that exists leads the group, even if it has no condition; in that case
        // no group is made below.
        if (first.empty()) first = id;
        item.Get<ContextList>(redirects)->SetItem("NEW", LinkToDefinition(id));
        const std::string trigger = TextIn(*hidden, "conditionalTrigger");
        // Only hulls fill byTrigger. For other items it stays empty, so the part after the loop
        // changes nothing for them.
        if (!isHull || trigger.empty()) continue;
        const std::string shown = build.Root().GetValueOrElse("conditionalTriggers." + trigger + ".displayKey", "");
        if (!shown.empty())
            item.Get<ContextStaticStringList>("passiveBoostStats")->SetItem("NEW", fmt::format("[/s.{}]", shown));
        byTrigger[trigger].push_back(id);
    }
    // Some pieces of the item's hidden equipment have the same condition as the first piece. The first piece gets a
    // list of them.
    Context* leader = FindObject(first);
    // The leader is in this list itself, so fewer than two entries mean that no other piece shares
    // its condition.
    const std::vector<std::string> together = leader ? byTrigger[TextIn(*leader, "conditionalTrigger")]
                                                     : std::vector<std::string>();
    if (together.size() < 2) return;
    const Ref<ContextList> list = leader->Get<ContextList>(
        isInSlots ? "multipleWeaponRedirectList" : "multipleHiddenComponentsRedirectList");
    // The list belongs to the piece, which several hulls may carry. Without clearing, links from
    // an earlier hull would stay in it; as it is, the last hull decides.
    list->Clear();
    for (const std::string& id : together) list->SetItem("NEW", LinkToDefinition(id));
}

// ---- All items ----

void SetupConditionalTriggers(DefinitionBuild& build) {
    // Both maps lead from the path of a stat to the key of its category. Stack bonuses are kept
    // apart because they are looked up in the stacking effect, the others in the item itself.
    CategoriesByPath categories, stacking;
    const Ref<Context> all = build.Root().Get("dialog.statsCategories");
    for (std::string_view key : all->Keys()) {
        const Context* category = all->Exists(key);
        const std::string path = category ? TextIn(*category, "genericStatType") : "";
        if (!path.empty()) (TextIn(*category, "category") == "Stack Bonus" ? stacking : categories).emplace(path, key);
    }
    build.ForObjects({}, [&](const std::string& id, Context& item) {
        // Both kinds of equipment are linked in either case. The flag only sets the order, which
        // shows in passiveBoostStats, to which both calls add.
        const bool weaponsFirst = item.GetValueOrElse("displayWeaponStatFirst", 0) == 1;
        LinkHidden(build, item, weaponsFirst);
        LinkHidden(build, item, !weaponsFirst);
        const std::string type = TextIn(item, "conditionalTrigger");
        const Ref<Context> trigger = type.empty() || TextIn(item, "tag") == "Hull"
            ? nullptr
            : build.Root().Exists("conditionalTriggers." + type);
        if (!trigger) return;
        item.SetItem("conditionalTriggerRedirect", ">!/conditionalTriggers." + type);
        NameBoostCategory(item);
        TriggeredStats stats(build, id, item);
        stats.Collect(item, "triggeredStats", categories);
        // Runs even for an item without a stacking effect, because it also writes the health
        // thresholds into the trigger. That trigger is shared by the items of its type.
        const int stacks = ReadEffectOptions(build, id, *trigger);
        const Ref<Context> effect = FindObject(TextIn(item, "stackingEffect"));
        if (!effect) return;
        trigger->SetItem("maxStacks", stacks);
        effect->SetItem("conditionalTriggerMaxStacks", stacks);
        stats.Collect(*effect, "triggeredStackStats", stacking);
    });
    const Ref<Context> triggers = build.Root().Get("conditionalTriggers");
    DefinitionLists::Texts& shown = build.Lists().ConditionalTriggerDisplayKeys;
    for (std::string_view type : triggers->Keys()) {
        const std::string key = triggers->GetValueOrElse(std::string(type) + ".displayKey", "");
        if (!key.empty() && std::ranges::find(shown, key) == shown.end()) shown.push_back(key);
    }
}

void LinkMindControl(DefinitionBuild& build) {
    build.ForObjects({}, [](const std::string&, Context& item) {
        // The boost counts only for an item with a condition. Otherwise the id stays empty,
        // FindObject returns null and the boost's fields aren't written; mind control doesn't
        // depend on this.
        const std::string boostId = TextIn(item, "conditionalTrigger").empty() ? "" : TextIn(item, "carrierBoost_type"),
                          controlId = TextIn(item, "mindControl_modifier");
        if (const Context* boost = FindObject(boostId)) {
            item.SetItem("carrierBoost", TextIn(*boost, "name"));
            item.SetItem("carrierBoostDesc", TextIn(*boost, "description"));
            item.SetItem("carrierBoostItem", LinkToDefinition(boostId));
        }
        if (FindObject(controlId)) item.SetItem("mindControlBoostItem", LinkToDefinition(controlId));
    });
}

}  // namespace qd
