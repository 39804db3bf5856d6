#pragma once

#include <string>
#include <vector>

#include "base/Vector.h"
#include "game/core/Singleton.h"
#include "records/AppStore.h"

// The way to everything that costs real money. What became of a purchase arrives as events.
class MultiStoreManager final : public Singleton<MultiStoreManager> {
 public:
    void Init();  // on every start, once the configuration is there
    bool IsInited() const { return _inited; }
    std::string GetPrice(const std::string& productId) const;  // empty: cannot be bought
    const AppStore::Article* GetSeparatePrice(const std::string& productId) const;

    std::vector<std::string> BlockedContent;  // ids of the purchases under way

 private:
    bool _inited = false, _asking = false;
    std::vector<AppStore::Article> _articles;
};
