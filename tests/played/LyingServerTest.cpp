#include <cstring>

#include "FarmContent.h"
#include "app/InsideServer.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Moments.h"
#include "engine/World.h"
#include "played/CuriousChild.h"

namespace {

// A server that sends damaged tables, farms and answers. SEED=7 ROUNDS=500 TOUCHES=60 tries more of them, best with the asan
// build.
struct LyingServer : CuriousChild {
    // Gives a random key another value: another number or name, an empty list, and so on. It does that once, or everywhere in a
    // table. The text stays valid JSON.
    void Spoil(std::string& text) {
        // Chooses a table first, so that small tables are damaged as often as large ones.
        std::vector<std::size_t> tables{0};
        while (tables.back() != text.npos) tables.push_back(text.find("\n\"", tables.back() + 1));
        const std::size_t table = Below(tables.size() - 1), from = tables[table],
                          size = std::min(tables[table + 1], text.size()) - from;
        const std::size_t end = text.find("\":", from + Below(size));
        if (end == text.npos) return;
        const std::string key = text.substr(text.rfind('"', end - 1), end + 2 - text.rfind('"', end - 1));
        const std::string name = Value(text, text.find("\":\"", Below(text.size())));
        const bool isEverywhere = Below(4) == 0;
        std::string told = text.substr(from, size);
        std::size_t at = isEverywhere ? told.find(key) : text.rfind(key, end) - from;
        for (; at < told.size(); at = isEverywhere ? told.find(key, at + 1) : told.npos) {
            const std::string value = Value(told, at += key.size() - 2);
            told.replace(told.find(value, at), value.size(), Lie(value, name));
        }
        text.replace(from, size, told);
    }
    std::string Lie(const std::string& value, const std::string& name) {
        static const std::string kNumbers[] = {"0", "-1", "1", "2000000000", "-2000000000", "9e18", "-9e18", "100", "65536"};
        switch (value.empty() ? ' ' : value[0]) {
            case '[': return "[]";
            case '{': return "{}";
            case 't': return "false";
            case 'f': return "true";
            case '"': return Below(3) && name.starts_with('"') ? name : R"("")";
            case ' ':
            case 'n': return value;
            default: return kNumbers[Below(std::size(kNumbers))];
        }
    }
    // Returns the value that follows the key ending at `keyEnd`.
    static std::string Value(const std::string& text, std::size_t keyEnd) {
        const std::size_t begin = keyEnd == text.npos ? text.npos : text.find_first_not_of(" \n", keyEnd + 2);
        if (begin == text.npos) return "";
        if (text[begin] == '"') return text.substr(begin, text.find('"', begin + 1) + 1 - begin);
        if (!std::strchr("[{", text[begin])) return text.substr(begin, text.find_first_of(",}] \n", begin) - begin);
        std::size_t end = begin;
        for (int depth = 0; end < text.size(); ++end)
            if ((depth += (std::strchr("[{", text[end]) != nullptr) - (std::strchr("]}", text[end]) != nullptr)) == 0) break;
        return text.substr(begin, end + 1 - begin);
    }

    void SpoilAnswers() {
        Http::AnswerInside(kInside, [this](const HttpRequest& request) {
            HttpAnswer answer = AnswerInside(*server, request);
            std::string& text = answer.Body;
            // Leaves out the texts of the configuration: they are harmless, and would get most of the changes.
            if (const std::size_t words = text.find("\"locDatas\":"); words != text.npos) {
                const std::size_t end = text.find("\n\"", words) + 1;
                std::string tables = text.substr(0, words) + text.substr(end);
                const std::string rest = text.substr(words, end - words);
                for (std::size_t lies = 1 + Below(60); lies > 0; --lies) Spoil(tables);
                text = "{" + rest + tables.substr(1);
            } else if (text.size() > 10000 || Below(12) == 0) {  // the player's record, and sometimes the answer to a request
                for (std::size_t lies = 1 + Below(10); lies > 0 && !text.empty(); --lies) Spoil(text);
            }
            return answer;
        });
    }

    std::size_t Below(std::size_t count) { return count ? _lies() % count : 0; }

 private:
    // Not the random numbers of the touches: replies are made on other threads.
    std::mt19937 _lies{unsigned(Setting("SEED", 1))};
};

}  // namespace

TEST_F(LyingServer, NeitherCrashesNorBlocksTheGame) {
    const FarmContent content(*Files::Read(Files::Content("starts/late.json")));
    const int before = LoggedFaults();
    for (int round = Setting("ROUNDS", 3); round > 0; --round) {
        OpenServer(0, content.Path);
        log.clear();  // not while the server answers, because it writes to the log on another thread
        SpoilAnswers();
        Reopen([] {
            for (const std::string& file : Files::List(Files::Data("")))
                if (file.starts_with("static")) Files::Remove(Files::Data(file));
        });
        try {
            Until("farm", 20);
            for (int touches = Setting("TOUCHES", 20); touches > 0; --touches) Touch();
        } catch (const PlayError&) {  // the game may have stopped with an error message
        }
    }
    World::Clear();
    CloseServer();
    expectedFaults = LoggedFaults() - before;
}
