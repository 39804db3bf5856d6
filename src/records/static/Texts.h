#pragma once

#include <string_view>

#include "base/RawJson.h"
#include "records/Consum.h"

namespace Net::Static {

// A constant: a named number or text.
struct ConstData {
    std::string Key;
    RawJson Value;

    friend void Describe(auto& f, ConstData& r) { f("key", r.Key)("value", r.Value); }
};

// A text in six languages.
struct LocData {
    std::string_view Key;
    std::string_view Ru;
    std::string_view En;
    std::string_view Fr;
    std::string_view Jp;
    std::string_view De;
    std::string_view Es;  // if a text's data() is null, the English one is shown

    friend void Describe(auto& f, LocData& r) {
        f("key", r.Key)("ru", r.Ru)("en", r.En)("fr", r.Fr)("jp", r.Jp)("de", r.De)("sp", r.Es);
    }
};

struct NotificationData {
    std::string Id;
    std::string Type;
    bool Enabled = false;
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;       // exclusive
    std::int64_t Order = 0;         // the row with the smallest value comes first
    std::int64_t MinTimeLimit = 0;  // only announced if more than this number of seconds is left
    std::int64_t Duration = 0;

    friend void Describe(auto& f, NotificationData& r) {
        f("id", r.Id)("type", r.Type)("enabled", r.Enabled)("fromLevel", r.FromLevel)("toLevel", r.ToLevel)("order", r.Order);
        f("minTimeLimit", r.MinTimeLimit)("duration", r.Duration);
    }
};

struct Character {
    std::string Name;
    std::string Position;  // "right"; anything else: left
    std::string Face;      // the facial expression; empty: the normal one

    friend void Describe(auto& f, Character& r) { f("name", r.Name)("position", r.Position)("face", r.Face); }
};

struct DialogPhrase {
    std::string Phrase;
    Net::Static::Character Character;

    friend void Describe(auto& f, DialogPhrase& r) { f("phrase", r.Phrase)("character", r.Character); }
};

struct DialogData {
    std::string DialogId;
    Dictionary<std::string> OppendByEvent;  // the condition: "event" and "value"
    Dictionary<std::string> DialogTrigger;  // what starts it: "event", "value", "weight"
    std::vector<DialogPhrase> DialogPhrases;

    friend void Describe(auto& f, DialogData& r) {
        f("dialogId", r.DialogId)("oppendByEvent", r.OppendByEvent)("dialogTrigger", r.DialogTrigger);
        f("dialogPhrase", r.DialogPhrases);
    }
};

struct IdData {
    std::string Id;
    std::string FunkyId;

    friend void Describe(auto& f, IdData& r) { f("id", r.Id)("funkyId", r.FunkyId); }
};

}  // namespace Net::Static
