#include "game/map/Act.h"

#include <algorithm>
#include <array>
#include <set>
#include <utility>

#include "base/Fault.h"
#include "base/Log.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/TaskUtils.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/Building.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/MovedElement.h"
#include "game/map/SelectorBuild.h"
#include "game/ui/UIUtils.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Slots.h"

namespace {

// The session and the words (Marks::Words) of each request that waits for an answer. A new login drops such requests: then the
// session differs, and their entries no longer count.
std::set<std::pair<std::string, std::string>> alone;

// Marks the slot, the building and the words (ActionCalls::Alone, How::Alone) of an action as busy until the server has
// answered. Meanwhile no other action can use them.
class Marks {
 public:
    using Words = std::array<std::string, 2>;  // "" is none

    Marks(std::shared_ptr<SlotUtils::Slot> slot, Ref<Building> leaves, Words words)
        : _slot(std::move(slot)),
          _leaves(std::move(leaves)),
          _session(Global::Instance()->SessionID()),
          _words(std::move(words)) {
        Set(true);
    }
    Marks(const Marks&) = delete;
    Marks& operator=(const Marks&) = delete;
    ~Marks() { Set(false); }

    static bool MayNotSet(const SlotUtils::Slot* slot, const Building* leaves, const Words& words) {
        return (slot && slot->NetworkWait) || (leaves && leaves->IsRemoveNow) || std::ranges::any_of(words, IsAsked);
    }

 private:
    void Set(bool on) {
        if (_slot) _slot->NetworkWait = on;
        if (_leaves) _leaves->IsRemoveNow = on;
        for (const std::string& word : _words) {
            if (word.empty()) continue;
            if (on)
                alone.emplace(_session, word);
            else
                alone.erase({_session, word});
        }
    }

    std::shared_ptr<SlotUtils::Slot> _slot;
    Ref<Building> _leaves;
    const std::string _session;
    const Words _words;
};

// Holds a reservation: while it exists, the goods count as spent or as expected.
class Promise {
 public:
    Promise& operator=(std::shared_ptr<Global::ConsumPack> pack) {
        if (_pack) ProjectUtils::RemoveWaitableConsumPack(_pack);
        _pack = std::move(pack);
        return *this;
    }
    ~Promise() { *this = nullptr; }

 private:
    std::shared_ptr<Global::ConsumPack> _pack;
};

class Running {
 public:
    ~Running() { std::erase(ahead, this); }
    Running(ActionCalls calls, How how, std::shared_ptr<Acting> acting, Callback<const Outcome*> ended)
        : _calls(std::move(calls)), _how(std::move(how)), _acting(std::move(acting)), _ended(std::move(ended)) {}

    static bool Start(const std::shared_ptr<Running>& self) { return self->Begin(self); }

 private:
    static OwnFarm FarmNow() {
        OwnFarm farm = MyFarm();
        farm.now = GameClock::NowAtHome();  // MyFarm() is in an earlier second while an answer to another request is handled
        return farm;
    }

    bool Begin(const std::shared_ptr<Running>& self) {
        Assert(!_how.Ahead || (_calls.Slot && !_calls.Read), "How::Ahead is only for actions on a slot that have no reply");
        const Global& global = *Global::Instance();
        const auto& method = *_calls.Operation.Method;
        if (global.IsNeedReset || (global.IsFriendFarm && !method.FromFriendFarm)) return false;
        OwnFarm farm = FarmNow();
        const auto slot = _calls.Slot ? SlotUtils::Find(farm.player, _calls.Slot) : nullptr;
        const Marks::Words words = {_calls.Alone, _how.Alone};
        if (Marks::MayNotSet(slot.get(), _how.Leaves.Get(), words)) return false;
        if (slot && IsAsked("levelUp")) return false;  // a new level finishes all production, perhaps already on the server
        if (const Refusal refusal = _calls.May(farm)) {
            DebugX::Log("No " + std::string(method.Code) + ": " + std::to_string(refusal.Code));
            return false;
        }
        _price = _calls.Price(farm);
        _witness = nullptr;
        EventManager::TriggerEvent(E_Acts{_calls.Request, _witness});
        if (!ProjectUtils::CheckIsCanBuy(_price)) {
            Offer(self);
            return true;
        }
        _marks = std::make_unique<Marks>(slot, _how.Leaves, words);
        _asked = farm.now;
        if (_how.PayLater)
            _promised = ProjectUtils::AddWaitableOutgoingConsumPack(_price);
        else
            ProjectUtils::RemoveConsum(_price);
        if (!_how.Coming.empty()) _incoming = ProjectUtils::AddWaitableIncomingConsumPack(_how.Coming);
        if (_how.Ahead) {
            ahead.push_back(this);
            DoAhead();
            _incoming = ProjectUtils::AddWaitableIncomingConsumPack(_outcome.Gained);
        }
        _calls.Operation.Now = _asked;
        Operations::Send(
            std::move(_calls.Operation), [self](const std::string& reply) { self->Agreed(reply); },
            [self](const OpError* error) { self->Refused(error); });
        if (MovedElement* tool = ToolOnFinger()) tool->HasWorked = true;
        _how.Sent();
        return true;
    }

    static MovedElement* ToolOnFinger() {
        const Ref<Game> game = Game::Here();
        return game && game->GameMode == GameMode::UseTool ? game->MovedElement.Get() : nullptr;
    }

    // Offers to buy what is missing, and ends the drag of a tool. If the tool has already done something during this drag,
    // nothing is offered.
    void Offer(const std::shared_ptr<Running>& self) {
        if (const MovedElement* tool = ToolOnFinger()) {
            const bool hasWorked = tool->HasWorked;
            Game::Here()->ResetToolMode();
            if (hasWorked) return End(nullptr);
        }
        const auto bought = [self](const Consums& missing) {
            self->Report([&](Witness& witness) { witness.Bought(missing); });
            if (!Start(self)) self->End(nullptr);
        };
        const auto lacksStill = [self] { return !self->_calls.May(FarmNow()) && !ProjectUtils::CheckIsCanBuy(self->_price); };
        UIUtils::UseDialogBuyItem(_price, bought, [self] { self->End(nullptr); }, _how.Instead, lacksStill);
    }

    // Does the action as of the second in which the server was asked, as the server does, however long the answer takes.
    void DoIt() {
        OwnFarm farm = MyFarm();
        farm.now = _asked;
        TaskUtils::Place = {_how.From, _how.IsUI};
        _outcome = _calls.Do(farm);
    }

    // Some actions have changed the record before their answer (`How::Ahead`). The server does them after the action that is
    // being answered now, and that can change their result, for instance how long production takes. So this undoes them, and its
    // destructor does them again.
    class InTurn {
     public:
        InTurn() {
            for (auto later = ahead.rbegin(); later != ahead.rend(); ++later) (*later)->TakeBack();
        }
        InTurn(const InTurn&) = delete;
        InTurn& operator=(const InTurn&) = delete;
        ~InTurn() {
            for (Running* later : ahead) Guarded("Repeating an action after another one", [&] { later->DoAhead(); });
        }
    };
    void DoAhead() {
        const auto slot = SlotUtils::Find(MyFarm().player, _calls.Slot);
        if (!slot) return;
        _before = *slot;
        DoIt();
        EventManager::TriggerEvent(E_ResetSlot{slot->Id});
    }
    void TakeBack() {
        const auto slot = _before ? SlotUtils::Find(MyFarm().player, _before->Id) : nullptr;
        if (!slot) return;
        const bool waits = slot->NetworkWait;
        *slot = *_before;
        slot->NetworkWait = waits;
    }

    void Agreed(const std::string& reply) {
        if (_calls.Read && !_calls.Read(reply)) {
            Refused(nullptr);
            return Operations::AlfredError(0);  // the server has done it, but its reply is unreadable
        }
        if (_acting->Error.Code) return Refused(nullptr);
        _promised = nullptr;
        if (_how.Ahead) {
            std::erase(ahead, this);
        } else {
            const InTurn inTurn;
            Farm farm = MyFarm();
            farm.now = _asked;
            if (_how.PayLater) _price = _calls.Price(farm);  // the price that the server has taken
            DoIt();
        }
        if (_how.PayLater) ProjectUtils::RemoveConsum(_price);
        _marks.reset();
        FollowUp();
        if (_calls.Slot && !_how.Ahead) EventManager::TriggerEvent(E_ResetSlot{_calls.Slot});
        _acting->Ok = true;
        End(&_outcome);
    }

    void FollowUp() {
        const auto step = [&](std::string_view what, const auto& run) {
            Guarded(std::string(what) + " of " + std::string(_calls.Operation.Method->Code), run);
        };
        // On a friend's farm the ids are those of the friend, so they can't be looked up in the player's own record.
        const bool gone = _how.Leaves && (Session::OnFriendFarm() || !Buildings::Find(MyFarm().player, _how.Leaves->Id()));
        const Ref<Building> leaves = gone ? _how.Leaves : nullptr;
        if (_how.Leaves) step("The sound", [&] { Leave(*_how.Leaves); });
        if (leaves && !_how.Stays) step("The removal event", [&] { leaves->RaiseRemoval(); });
        step("The gains", [&] {
            if (_how.Shown) return;
            const float gained = AnimateReward(_outcome.Gained, _how.From, _how.IsUI, _how.CanDropLuckyCoin);
            _acting->Flight = std::max(gained, AnimateReward(_outcome.Uncounted, _how.From, _how.IsUI));
        });
        step("The tasks", [&] {
            OwnFarm farm = MyFarm();
            farm.now = _asked;
            TaskUtils::Place = {_how.From, _how.IsUI};
            Actions::Count(farm, _price, _outcome);
        });
        step("The map", [&] {
            const Ref<Game> game = Game::Here();
            if (Session::OnFriendFarm() || !game || !game->Map) return;
            for (const auto& build : _outcome.Built)
                if (Building* building = game->Map->Place(build)) EventManager::TriggerEvent(E_BuildingRepair{building});
        });
        if (leaves) step("The removal", [&] { leaves->LeaveMap(_how.Stays ? _acting->Flight : 0); });
        if (leaves && _how.Stays) step("The removal event", [&] { leaves->RaiseRemoval(); });
    }

    static void Leave(const Building& building) {
        if (building.StaticData) UIUtils::PlayOneShot(building.StaticData->RemoveSound);
        const Ref<Game> game = Game::Here();
        SelectorBuild* frame = game ? game->SelectorBuild.Get() : nullptr;
        if (frame && frame->LiesAroundAnother(building.View)) return;  // the player has selected another building meanwhile
        if (frame) frame->Hide();
        if (game && game->CamController) game->CamController->ResetZoom();
    }

    void Refused(const OpError* error) {
        if (error) _acting->Error = *error;
        _promised = nullptr;
        if (!_how.PayLater) ProjectUtils::AddConsum(_price);
        _marks.reset();
        if (std::erase(ahead, this)) {
            {
                const InTurn inTurn;  // work that was queued behind this one begins earlier
                TakeBack();
            }
            EventManager::TriggerEvent(E_ResetSlot{_calls.Slot});
        }
        End(nullptr);
    }

    void End(const Outcome* outcome) {
        _incoming = nullptr;
        _acting->IsDone = true;
        Guarded("The callback of " + std::string(_calls.Operation.Method->Code), [&] { _ended(outcome); });
        if (outcome) Report([&](Witness& witness) { witness.Done(_price, *outcome); });
    }

    template <class F>
    void Report(const F& news) {
        if (_witness) Guarded("The report of " + std::string(_calls.Operation.Method->Code), [&] { news(*_witness); });
    }

    ActionCalls _calls;
    How _how;
    std::shared_ptr<Acting> _acting;
    Callback<const Outcome*> _ended;
    Consums _price;
    std::int64_t _asked = 0;
    std::unique_ptr<Marks> _marks;
    std::unique_ptr<Witness> _witness;
    Promise _promised, _incoming;
    Outcome _outcome;
    std::optional<SlotUtils::Slot> _before;
    // Actions with `How::Ahead` that have no answer yet, in the order in which they began.
    static inline std::vector<Running*> ahead;
};

}  // namespace

bool IsAsked(std::string_view word) {
    const auto includes = [](std::string_view whole, std::string_view part) {
        return part.starts_with(whole) && (part.size() == whole.size() || part[whole.size()] == '/');
    };
    return std::ranges::any_of(alone, [&, session = Global::Instance()->SessionID()](const auto& asked) {
        return asked.first == session && (includes(asked.second, word) || includes(word, asked.second));
    });
}

bool StartAction(ActionCalls calls, How how, std::shared_ptr<Acting> acting, Callback<const Outcome*> ended) {
    return Running::Start(std::make_shared<Running>(std::move(calls), std::move(how), std::move(acting), std::move(ended)));
}
