// The timers of activities in the base. They write the progress of each activity into the data tree. The server
// measures the time, too. Main thread.
#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// A timer that can be finished at once for coins, and shortened by the help of friends. Its node has "instCost",
// "helped", "helpTime", "helpTimePercent", and "timeUntilFree", which is 1 once finishing it is free.
class ProgressWithCostProcess : public ProgressProcess {
public:
    void Init(Ref<Call> onComplete, double duration, double completed, Ref<Context> context);
    void UpdateProgress() override;
    void Help(int helped, int seconds);  // how many friends have helped, and the time that they have saved together
    int Cost() const { return mCost; }
private:
    float DurationMinusFree() const;
    void WriteHelp();
    void UpdateCost();
    int mCost = std::numeric_limits<int>::min(), mHelped = -1, mHelpTime = 0;
};

// The repair of a module, whose "health" rises to 1.
class RepairProcess : public ProgressWithCostProcess {
public:
    explicit RepairProcess(Ref<Context> module);
    // the health at the start of the repair, which the server may send after the repair has begun
    void ReadHealth();
    void UpdateProgress() override;
private:
    Ref<Context> mModule;
    float mInitialHealth = 1;
};

// Repairs the ships of the fleet in "repairing" one after another. "repairs" has the seconds of each.
class RepairFleet : public ProgressWithCostProcess {
public:
    explicit RepairFleet(Ref<Context> repairYard) : mRepairYard(std::move(repairYard)) {}
    void Reset(double duration, double completed, IfComplete ifComplete = IfComplete::WAIT) override;
    // true until the server has sent "repairs", which may come after the repair has begun
    bool AwaitsShips() const { return mShips.empty(); }
    void UpdateProgress() override;
private:
    struct Ship {
        float EndTime = 0, Health = 0;  // seconds since the repair began; health at its start
        Ref<Context> Slot;
    };
    static constexpr Logger log = Log::GetLoggerForClass<RepairFleet>();
    Ref<Context> mRepairYard;
    std::vector<Ship> mShips;
    size_t mNext = 0;
};

// Fills a module's stock: "amount" rises to the module's "cargo_capacity". The resources that the player gets back for
// scrapping the module rise, too.
class ProductionProcess : public ProgressProcess {
public:
    ProductionProcess(Ref<Context> module, std::string_view modulePath);
    void UpdateProgress() override;
private:
    Ref<Context> mModule, mRefund;
    std::string mProduces;
};

// Fills the stock of a gold mine. Gold is counted in whole pieces, and scrapping the mine doesn't give it back.
class GoldProductionProcess : public ProgressProcess {
public:
    explicit GoldProductionProcess(Ref<Context> module) : mModule(std::move(module)) {}
    void UpdateProgress() override;
    static void WriteDefaultData(Context& context);
private:
    Ref<Context> mModule;
};

// Uses up an asteroid: its remaining power, "curPow", falls to 0.
class AsteroidProcess : public ProgressProcess {
public:
    explicit AsteroidProcess(float power) : mPower(power) {}
    void UpdateProgress() override;
private:
    float mPower;
};

}  // namespace qd
