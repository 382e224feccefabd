// The timers of work in the base, such as an upgrade. Each writes its progress into the data tree. The server measures
// the time by itself. Main thread.
#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// A timer that the player can finish at once for coins. Help from friends makes it shorter. Its value "timeUntilFree"
// grows, and when it reaches 1, the player can finish the work without coins.
class ProgressWithCostProcess : public ProgressProcess {
public:
    void Init(Ref<Call> onComplete, double duration, double completed, Ref<Context> context);
    void UpdateProgress() override;
    // `helped` is how many friends have helped, `seconds` how much time that has saved in all
    void Help(int helped, int seconds);
    int Cost() const { return mCost; }
private:
    float DurationMinusFree() const;
    void WriteHelp();
    void UpdateCost();
    int mCost = std::numeric_limits<int>::min(), mHelped = -1, mHelpTime = 0;
};

// The repair of a building. It raises the building's "health" to 1.
class RepairProcess : public ProgressWithCostProcess {
public:
    explicit RepairProcess(Ref<Context> module);
    // Reads the health at the start of the repair. The server may send it after the repair has begun.
    void ReadHealth();
    void UpdateProgress() override;
private:
    Ref<Context> mModule;
    float mInitialHealth = 1;
};

// Repairs the ships of a fleet one after another. The data tree has these values of the repair yard: "repairing" is the
// fleet, and "repairs" lists how many seconds each ship takes.
class RepairFleet : public ProgressWithCostProcess {
public:
    explicit RepairFleet(Ref<Context> repairYard) : mRepairYard(std::move(repairYard)) {}
    void Reset(double duration, double completed, IfComplete ifComplete = IfComplete::WAIT) override;
    // Returns true until the server has sent "repairs", which it may do after the repair has begun.
    bool AwaitsShips() const { return mShips.empty(); }
    void UpdateProgress() override;
private:
    struct Ship {
        float EndTime = 0, Health = 0;  // seconds from the start of the whole repair; the ship's health at the start
        Ref<Context> Slot;
    };
    static constexpr Logger log = Log::GetLoggerForClass<RepairFleet>();
    Ref<Context> mRepairYard;
    std::vector<Ship> mShips;
    size_t mNext = 0;
};

// Fills the storage of a producing building: "amount" rises to "cargo_capacity". The refund for recycling the building
// rises with it.
class ProductionProcess : public ProgressProcess {
public:
    ProductionProcess(Ref<Context> module, std::string_view modulePath);
    void UpdateProgress() override;
private:
    Ref<Context> mModule, mRefund;
    std::string mProduces;
};

// Fills the storage of a gold mine. The amount is a whole number, and recycling the mine brings no refund for it.
class GoldProductionProcess : public ProgressProcess {
public:
    explicit GoldProductionProcess(Ref<Context> module) : mModule(std::move(module)) {}
    void UpdateProgress() override;
    static void WriteDefaultData(Context& context);
private:
    Ref<Context> mModule;
};

// Shows how an asteroid is used up: its remaining power, "curPow", falls to 0.
class AsteroidProcess : public ProgressProcess {
public:
    explicit AsteroidProcess(float power) : mPower(power) {}
    void UpdateProgress() override;
private:
    float mPower;
};

}  // namespace qd
