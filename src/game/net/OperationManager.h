#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "base/Lookup.h"
#include "game/core/Singleton.h"

// A list of requests under way, by method and a hash of their values, to recognise duplicates. The caller adds and removes its
// requests.
class OperationManager final : public SingletonNET<OperationManager> {
 public:
    struct DuplicateOperation {
        std::string code;
        std::int32_t hash = 0;
        bool operator==(const DuplicateOperation&) const = default;
    };
    std::vector<DuplicateOperation> SendedOperation;

    void Init() {}
    bool IsContainDuplicate(const std::string& code, std::int32_t hash) const {
        return Contains(SendedOperation, DuplicateOperation{code, hash});
    }
    // Returns whether it is already there, and adds it if not.
    bool CheckIsContainAndAddDuplicate(const std::string& code, std::int32_t hash) {
        if (IsContainDuplicate(code, hash)) return true;
        SendedOperation.push_back({code, hash});
        return false;
    }
    void RemoveOperation(const std::string& code, std::int32_t hash) {
        const auto at = std::find(SendedOperation.begin(), SendedOperation.end(), DuplicateOperation{code, hash});
        if (at != SendedOperation.end()) SendedOperation.erase(at);
    }

 private:
    friend class SingletonNET<OperationManager>;
    OperationManager() = default;
};
