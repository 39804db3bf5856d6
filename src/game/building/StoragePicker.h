#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/Signal.h"
#include "engine/Object.h"
#include "rules/Inventory.h"

class StorageElement;
namespace Net::Static {
struct ProductData;
}

// Goods side by side, those of which there are most before the others. Somebody who takes one after the other finds each where it
// was. Its template is <GoodsList/>.
class GoodsList final : public Component {
 public:
    using Product = Net::Static::ProductData;
    Signal<const Product&> OnTap;

    void Show(std::vector<const Product*> goods);
    void Mark(const Product* chosen);  // none: no cell is marked

 private:
    std::vector<StorageElement*> _cells;  // made so far
    std::map<std::string, std::size_t> _places;
    double _shown = 0;
};

// Where the player chooses one product of the barn or the silo. Its template is <StoragePicker/>.
class StoragePicker final : public Component {
 public:
    using Product = Net::Static::ProductData;
    using Filter = std::function<bool(const Product&)>;
    Signal<> OnChoose;

    // Nothing is chosen. In sight is what he has most of, to give it away, or what he lacks, to get it.
    enum class Wish { Give, Get };
    void Offer(Wish wish, Filter offered);
    const Product* Chosen() const { return _chosen; }
    void Redraw();
    void Awake() override;

 private:
    Filter _offered;
    Wish _wish = Wish::Get;
    StorageType _storage = StorageType::Silo;
    const Product* _chosen = nullptr;
};
