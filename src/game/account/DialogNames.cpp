#include <utility>
#include <vector>

#include "base/EnumName.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/events/AppEvents.h"
#include "game/net/Operation.h"
#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Player.h"
#include "rules/Names.h"
#include "rules/PlayerIds.h"

// The window to choose the name that other players see: the farm's id or the account's name.
class DialogNames final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonApply", [this] { Apply(); });
    }

    void Show(Callback<> shown) override {
        const auto& player = MyFarm().player;
        _names.clear();
        const auto add = [this](Engine kind, const std::string& name) {
            if (Names::IsAllowed(name)) _names.emplace_back(kind, name);
        };
        add(Engine::GuestID, ProjectUtils::GetShortStringID(player.ShortUid));
        add(Engine::Store, Global::Instance()->localUser.username);
        const int saved = DataStoreManager::Instance().Options().SelectedNameType;
        // 0 and 1 are two kinds of accounts that have the same name.
        const Engine kind = saved == 0 || saved == 1 ? Engine::Store : Engine::GuestID;
        _selected = player.Name;
        const bool isOffered = std::ranges::any_of(_names, [this](const auto& one) { return one.second == _selected; });
        for (const auto& [engine, name] : _names)
            if (!isOffered && (engine == kind || _selected.empty())) _selected = name;
        Redraw();
        Dialog::Show(std::move(shown));
    }

 private:
    using Engine = Global::LoginEngine;

    void Redraw() {
        Need("Elements").DestroyChildren();
        for (const auto& [engine, name] : _names) {
            Object* cell = Templates::Make("NameElement", &Need("Elements"));
            cell->Name = EnumName(engine);
            cell->Need<Image>("Icon").SetSprite(engine == Engine::GuestID ? "icons/house" : "icons/shop");
            cell->Need<Label>("Text").SetText(EscapeTags(name));
            cell->Need("BorderActive").SetActive(name == _selected);
            cell->Get<Button>()->OnClick.Listen(*this, [this, name = name] {
                _selected = name;
                Redraw();
            });
        }
        if (_names.size() == 1) Templates::Make("NamesHint", &Need("Elements"));
        // Fit the window's height to the number of names.
        auto& frame = Need<RectTransform>("Frame");
        const float wanted = Need<VerticalLayout>("Elements").GetSizeHint(1).preferred;
        frame.SetSize(frame.Size() + Vec2{0, wanted - Need<RectTransform>("Elements").Size().y});
    }

    void Apply() {
        const auto player = Session::Mine();
        if (_selected.empty() || _selected == player->Name) return Close();
        const Callback<> close = StillOpen(this, [this] { Close(); });
        SendOperation(
            Requests::PlayerChangeName{_selected},
            [player, name = _selected, close] {
                player->Name = name;
                EventManager::TriggerEvent(E_NameChange{});
                close();
            },
            close);
    }

    std::vector<std::pair<Engine, std::string>> _names;
    std::string _selected;
};

template Component& AddNamed<DialogNames>(Object&);
