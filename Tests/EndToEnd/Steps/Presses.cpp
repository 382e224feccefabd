#include "Game/Doors/Hud.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/ContextMenu/ContextMenuButton.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Views/Base/BaseView.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/Sprite.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include "Tests/Support/InterfaceStage.h"
#include <iostream>
#include <set>

namespace qd {
namespace {

// Leaves out numbers that change with the time, and characters that separate steps and columns.
std::string Lasting(std::string_view what) {
    constexpr size_t ENOUGH = 60;
    std::string text(Trimmed(what));
    for (char& letter : text)
        if (letter >= '0' && letter <= '9') letter = '#';
        else if (letter == ';' || letter == '\n' || letter == '\t') letter = ',';
    const auto isOne = [](char a, char b) { return a == b && (a == '#' || a == ' '); };
    text.erase(std::unique(text.begin(), text.end(), isOne), text.end());
    return std::string(Trimmed(Utf16Prefix(text, ENOUGH)));  // shortened to the length of names in steps
}

std::string WordsInSubtree(const SceneObject& place) {
    std::string words;
    for (Label* label : place.GetAllInSubtree<Label>())
        if (label->FinalAlpha() > 0) words += label->ProcessedText() + " ";
    return Lasting(words);
}

// Returns a name such as "CoinStore/Card/Buy: Free". A button without its own text gets the text beside it, in
// brackets.
std::string NameOfChoice(const SceneObject& part) {
    const SceneObject* dialog = &part;
    while (dialog->Parent() && dialog->Parent()->Parent() != UIManager::Inst().UIRoot()) dialog = dialog->Parent();
    std::string name = dialog->Name() + "/";
    if (part.Parent() != dialog) name += part.Parent()->Name() + "/";
    name += part.Name();
    for (size_t at; (at = name.find("(Clone)")) != name.npos;) name.erase(at, 7);
    if (const auto* button = part.GetInAncestors<ContextMenuButton>())
        name += fmt::format("/{}", EnumName(button->ButtonType()));
    if (const std::string words = WordsInSubtree(part); !words.empty()) return name + ": " + words;
    for (const SceneObject* place = part.Parent(); place && place != dialog->Parent(); place = place->Parent())
        if (const std::string words = WordsInSubtree(*place); !words.empty()) return name + ": (" + words + ")";
    return name;
}

struct Choice {
    std::string Name;
    Vector2 Pixel;
};

// Returns everything that can be pressed now, from the top of the screen down.
std::vector<Choice> FindChoices() {
    constexpr float STEP = 8;
    const InterfaceRoot& root = *InterfaceRoot::All().front();
    const auto areaAt = [&](const Vector2& pixel) {
        return HitArea::FindAt({Vector2(root.GetCamera()->ScreenToWorld({pixel, 0})), 0});
    };
    std::set<const void*> known;
    std::vector<Choice> choices;
    for (float y = root.ScreenSize().y - STEP / 2; y > 0; y -= STEP)
        for (float x = STEP / 2; x < root.ScreenSize().x; x += STEP) {
            const Vector2 pixel(x, y);
            if (const HitArea* area = areaAt(pixel)) {
                const SceneObject& part = area->Object();
                const auto* button = part.GetInAncestors<MultiStateButton>();
                const bool hears = std::ranges::any_of(part.Components(),
                    [](const Ref<Component>& each) { return each->GetTypeInfo().Find("OnClick") != nullptr; });
                if (!hears || (button && !button->IsInteractable()) || !known.insert(area).second) continue;
                const Vector2 middle = GameRun::PixelOf(part);
                choices.push_back({NameOfChoice(part), areaAt(middle) == area ? middle : pixel});
            } else if (const auto* thing = dynamic_cast<const ControlledEntity*>(
                           EntityManager::Inst().EntityRoot()->FindAt(pixel));
                thing && thing->Controller() && known.insert(thing->Controller()).second)
                choices.push_back(
                    {"object " + Lasting(thing->Controller()->Node().Process("[type.name] [name]")), pixel});
        }
    return choices;
}

// Returns everything that a player can see, with its kind.
using Sights = std::vector<std::pair<std::string_view, std::string>>;
Sights LookAtAll(GameRun& game) {
    Sights all{{"view", fmt::format("{} {}", UIManager::ViewName(), doors::Views::CurrentMapId())}};
    for (const auto& layer : UIManager::Inst().UIRoot()->Children())
        for (const auto& dialog : layer->Children())
            if (dialog->IsActiveInHierarchy() && layer->Name() != "HUD")
                all.emplace_back("dialog", dialog->Name().substr(0, dialog->Name().find('(')));
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const server::BaseObject& object : world.Players().front()->Base.Objects)
            for (const auto& [key, value] : object.Values)
                if (int count = 0; (key == "cur" || key == "count") && value.Read(count) && count > 0)
                    all.emplace_back("purse", fmt::format("{} {}", count, object.Type));
    });
    for (Widget* widget : UIManager::Inst().UIRoot()->GetAllInSubtree<Widget>()) {
        if (widget->FinalAlpha() < 0.1f) continue;
        auto* label = dynamic_cast<Label*>(widget);
        const auto* sprite = dynamic_cast<const Sprite*>(widget);
        const Vector2 place = round(GameRun::PixelOf(widget->Object()) / 4.f);
        if (label) all.emplace_back("text", label->ProcessedText());
        all.emplace_back("look",
            fmt::format("{} {} at {} {}", sprite ? sprite->Name() : widget->Object().Name(), ToText(widget->GetColor()),
                place.x, place.y));
    }
    if (const ISceneView* view = ISceneView::Current(); view && view->GetScrollCamera()) {
        const Vector2 place = round(view->GetScrollCamera()->CurrentGamePos() / 20.f);
        all.emplace_back("camera", fmt::format("{} {}", place.x, place.y));
    }
    return all;
}

// Returns what is in `now` but not in `before`. Things in `restless` change by themselves and are left out.
std::string Difference(
    const Sights& before, const Sights& now, std::string_view kind, const std::set<std::string>& restless) {
    constexpr int MOST = 9;
    std::string all;
    int count = 0;
    for (const auto& each : now)
        if (each.first == kind && !Trimmed(each.second).empty() && std::ranges::find(before, each) == before.end()
            && !restless.contains(Lasting(each.second)) && ++count <= MOST)
            all += (all.empty() ? "" : " | ") + (kind == "purse" ? each.second : Lasting(each.second));
    return all;
}

// Returns orders to the servers, web pages that were opened, and errors, all since `mark`.
std::string HeardSince(GameRun& game, std::string_view mark) {
    const std::string heard = game.Server->GetTranscript().Text(), log = game.Log.Lines() + game.Log.Reports();
    std::string all;
    for (const std::string_view line : Split(std::string_view(heard).substr(heard.rfind(mark)), '\n'))
        if (line.starts_with("> ") && line.find("\"ping") == line.npos) all += fmt::format(" [{}]", line.substr(2));
    for (const std::string_view line : Split(log, '\n'))
        if (line.find("ExternalUrl: ") != line.npos || line.find("[ERROR]") != line.npos)
            all += fmt::format(" {};", line);
    return all;
}

struct Press {
    std::optional<Choice> What;  // empty if it isn't there any more
    Sights Before;
    std::set<std::string> Restless;
};
constexpr std::string_view MARK = "- chosen";

Press FindAndTap(GameRun& game, std::string_view name) {
    const auto pathOf = [](std::string_view text) { return text.substr(0, text.find(':')); };
    Press press{.What = {}, .Before = LookAtAll(game), .Restless = {}};
    game.Wait(1);
    for (const auto& each : LookAtAll(game))
        if (std::ranges::find(press.Before, each) == press.Before.end()) press.Restless.insert(Lasting(each.second));
    const std::vector<Choice> choices = FindChoices();
    auto choice = std::ranges::find(choices, name, &Choice::Name);
    if (choice == choices.end())  // its text may have changed
        choice = std::ranges::find(choices, pathOf(name), [&](const Choice& each) { return pathOf(each.Name); });
    if (choice == choices.end()) {
        std::cout << "= has gone" << std::endl;
        return press;
    }
    press.What = *choice;
    press.Before = LookAtAll(game);
    game.Server->GetTranscript().Add(MARK);
    game.Log.Clear();
    game.Tap(choice->Pixel);
    return press;
}

// Returns which dialogs and texts have appeared or disappeared. If there are none, returns what else has changed.
std::string Came(const Sights& before, const Sights& now, const std::set<std::string>& restless) {
    std::string came;
    const auto tell = [&](std::string_view what, std::string_view kind, const Sights& from, const Sights& to) {
        if (const std::string which = Difference(from, to, kind, restless); !which.empty())
            came += fmt::format(" {} {};", what, which);
    };
    tell("has", "purse", before, now);
    tell("view", "view", before, now);
    tell("opens", "dialog", before, now);
    tell("closes", "dialog", now, before);
    tell("reads", "text", before, now);
    tell("moves to", "camera", before, now);
    if (came.empty()) tell("looks", "look", before, now);
    return came;
}

void Choose(GameRun& game, std::string_view name) {
    const Press press = FindAndTap(game, name);
    if (!press.What) return;
    game.Wait(2);
    std::string came = HeardSince(game, MARK);
    const std::string seen = Came(press.Before, LookAtAll(game), press.Restless);
    if (came.empty() || !seen.starts_with(" looks")) came += seen;
    std::cout << "=" << (came.empty() ? " NOTHING" : came) << std::endl;
}

// Presses a button while the servers answer late. Shows whether the press has a visible effect at once, and what
// appears later, when the player has gone on to something else.
void ChooseWithLatency(GameRun& game, std::string_view name, void (*then)(GameRun&, const Choice&)) {
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.Latency = 3; });
    const Press press = FindAndTap(game, name);
    if (!press.What) return;
    game.Wait(0.9f);
    const std::string soon = Came(press.Before, LookAtAll(game), press.Restless);
    then(game, *press.What);
    game.Wait(0.5f);
    const Sights left = LookAtAll(game);
    game.Wait(8);
    const std::string heard = HeardSince(game, MARK), later = Came(left, LookAtAll(game), press.Restless);
    std::cout << "=" << heard << (soon.empty() ? " SHOWS NOTHING;" : soon) << (later.empty() ? "" : " ... LATER")
              << later << std::endl;
}

const PlayedStep PRESS_ROWS[] = {
    {"choices", "prints all that can be pressed now",
        [](GameRun&) {
            for (const Choice& choice : FindChoices()) std::cout << "* " << choice.Name << std::endl;
        }},
    {"choose CHOICE…", "presses one of them and prints what changes", Choose},
    {"choose-twice CHOICE…", "the same with two presses, while the servers answer after three seconds",
        [](GameRun& game, std::string_view name) {
            ChooseWithLatency(game, name, [](GameRun& run, const Choice& choice) { run.Tap(choice.Pixel); });
        }},
    {"choose-back CHOICE…", "the same with one press and the Back key",
        [](GameRun& game, std::string_view name) {
            ChooseWithLatency(game, name, [](GameRun& run, const Choice&) { PressKey(run, 27); });
        }},
};

}  // namespace

const StepTable PRESS_STEPS = {"What presses do", PRESS_ROWS};

}  // namespace qd
