#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Signal.h"
#include "game/core/Language.h"
#include "game/core/Singleton.h"

// The texts that must be readable before any configuration is loaded: content/texts/internal.json.
class InternalLocalization {
 public:
    struct Row {
        std::string Key;
        std::vector<std::string> Texts;  // by ELanguage
    };
    static const std::vector<Row>& Data();
    static const Row* Find(std::string_view key);
};

// Every text the player sees, by key and language. A key without a text is shown itself.
class LocalizeManager final : public SingletonNET<LocalizeManager> {
 public:
    using Values = std::map<std::string, std::string, std::less<>>;

    static std::string Get(std::string_view key);
    // Fills the places of the text: r[level], and n[count,egg,eggs,eggs] with the form that fits the number.
    static std::string Get(std::string_view key, const Values& values);
    static std::string GetOrEmpty(std::string_view key);
    // With at most so many digits behind the point, which is a comma in most languages. Halves go to the even digit.
    static std::string Number(double number, int digits);
    static bool Has(std::string_view key);
    // Of the texts `key`, `key`.2, `key`.3 … the key of the one whose turn it is; after the last comes the first.
    static std::string InTurn(std::string_view key, std::int64_t turn);

    void Init();  // settles the language, once a run
    ELanguage CurrentLanguage();
    void SetLanguage(ELanguage language);     // saved and announced
    void SetLanguage(std::string_view code);  // "de"; others than the six change nothing
    Signal<ELanguage> OnLanguageChange;       // then E_LocalizeChange

 private:
    friend class SingletonNET<LocalizeManager>;
    LocalizeManager() = default;
    void Announce();

    ELanguage _current = ELanguage::EN;
    bool _inited = false;
};
