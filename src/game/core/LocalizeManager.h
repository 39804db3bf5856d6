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

// All texts that players see, by key and language. A text that is missing in a language is shown in English, or else its key.
class LocalizeManager final : public SingletonNET<LocalizeManager> {
 public:
    using Values = std::map<std::string, std::string, std::less<>>;

    static std::string Get(std::string_view key);
    // Fills in the values: r[level] becomes the value, n[count,egg,eggs,eggs] the value and the plural form that fits it.
    static std::string Get(std::string_view key, const Values& values);
    static std::string GetOrEmpty(std::string_view key);
    // Rounds to at most `digits` decimals, halves to the even digit. The decimal separator is that of the language.
    static std::string Number(double number, int digits);
    static bool Has(std::string_view key);
    // The texts `key`, `key`.2, `key`.3 … take turns: returns the key of the one for this turn.
    static std::string InTurn(std::string_view key, std::int64_t turn);

    void Init();  // chooses the language, once a run
    ELanguage CurrentLanguage();
    void SetLanguage(ELanguage language);     // saves it and notifies listeners
    void SetLanguage(std::string_view code);  // such as "de"; unknown codes change nothing
    Signal<ELanguage> OnLanguageChange;       // called before E_LocalizeChange

 private:
    friend class SingletonNET<LocalizeManager>;
    LocalizeManager() = default;
    void Announce();

    ELanguage _current = ELanguage::EN;
    bool _inited = false;
};
