#include "game/ui/CustomerSays.h"

#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Factory.h"
#include "game/ui/WindowClass.h"
#include "records/static/Static.h"

void CustomerSays::Say(std::string_view person, std::string_view key, Texts::Values values) {
    Host().Need("Bubble").SetActive(!key.empty());
    if (!key.empty()) Host().Need<Label>("Words").SetKey(key, std::move(values));
    StandBefore(person);
    if (person == _person) return;
    _person = person;
    if (!Host().Need<Figure>("Person").Load("talk_" + _person)) _person.clear();
    Speak();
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
