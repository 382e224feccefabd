#pragma once
#include "Game/Comms/GameServiceProvider.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// What the fixtures of all scopes share: definitions, time, and what the player orders. See `BaseTest` and `MapTest`.
class ScopeTest : public testing::Test {
protected:
    ~ScopeTest() override { Provider->Dispose(); }
    // The definition "objects.TYPE".
    static void Define(
        const std::string& type, std::initializer_list<std::pair<std::string_view, ContextValue>> values) {
        const Ref<Context> definition = Context::Root().Get("objects." + type);
        if (!definition->Item("type")) definition->SetItem("type", type);
        for (const auto& [key, value] : values) definition->SetItem(key, value);
    }
    void Wait(double seconds) {  // and a frame
        Time.Advance(seconds);
        MainThread::RunPosted();
        TimeManager::Update();
        Scheduler::Inst().Update();
    }
    static std::string Shown(std::string_view text) { return Context::Root().Process(text); }  // as on a label
    // What the player has ordered since the last time, a line each: the log's lines, without all up to this beginning.
    std::string TakeOrders(std::string_view beginning) const {
        const std::string lines = Log.Lines();
        std::string orders;
        for (const std::string_view line : Split(lines, '\n'))
            if (const size_t at = line.find(beginning); at != line.npos)
                (orders += line.substr(at + beginning.size())) += '\n';
        Log.Clear();
        return orders;
    }

    Clock::Manual Time;
    mutable CapturedLog Log;
private:
    // Comes before the members below, which need it.
    struct Beginning {
        Beginning() {
            Context::Init();
            Scheduler::RecreateSingleton();
            TimeManager::Update();
        }
    } mBeginning;
protected:
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
};

}  // namespace qd
