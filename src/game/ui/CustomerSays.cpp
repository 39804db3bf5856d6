#include "game/ui/CustomerSays.h"

#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Factory.h"
#include "game/ui/WindowClass.h"
#include "records/static/Static.h"

std::string_view FaceFor(std::string_view words) {
    constexpr std::size_t kBrief = 20;
    const auto ends = [words](auto... marks) { return (words.ends_with(marks) || ...); };
    if (ends("!", "！")) return "happy";
    if (ends("?", "？")) return words.size() < kBrief ? "surprised" : "thoughtful";
    return {};
}

void CustomerSays::Say(std::string_view person, std::string_view key, Texts::Values values) {
    Host().Need("Bubble").SetActive(!key.empty());
    auto& words = Host().Need<Label>("Words");
    if (!key.empty()) words.SetKey(key, std::move(values));
    StandBefore(person);
    auto& figure = Host().Need<Figure>("Person");
    const bool isNew = person != _person;
    if (isNew) {
        _person = person;
        if (!figure.Load("talk_" + _person)) _person.clear();
    }
    figure.SetSkin(key.empty() ? "" : FaceFor(words.Text()));
    if (isNew) Speak();
}

void CustomerSays::StandBefore(std::string_view back) {
    Host().Need<Image>("Back").SetSprite(Objects::Factory::Instance().GetCustomerBackSprite(back));
}

void CustomerSays::OnEnable() { Speak(); }

void CustomerSays::Speak() {
    if (_person.empty()) return;
    Figure& figure = Host().Need<Figure>("Person");
    figure.Play(Host().Need("Bubble").ActiveSelf() ? "talk" : "idle", [&figure] { figure.Play("idle"); });
}

template Component& AddNamed<CustomerSays>(Object&);
