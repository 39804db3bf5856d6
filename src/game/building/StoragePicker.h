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

// A list of goods, those with the largest amounts first. While the player chooses from it, each of the goods keeps its place even
// if the amounts change. Its template is <GoodsList/>.
class GoodsList final : public Component {
 public:
    using Product = Net::Static::ProductData;
    Signal<const Product&> OnTap;

    void Show(std::vector<const Product*> goods);
    void Mark(const Product* chosen);  // null: no cell is marked

 private:
    std::vector<StorageElement*> _cells;
    std::map<std::string, std::size_t> _places;
    double _shown = 0;
};

// Lets the player choose one product from the barn or the silo. Its template is <StoragePicker/>.
class StoragePicker final : public Component {
 public:
    using Product = Net::Static::ProductData;
    using Filter = std::function<bool(const Product&)>;
    Signal<> OnChoose;

    // Shows the products that `offered` accepts, those with the largest amounts first; none is chosen yet. For `Get`, the list
    // is scrolled to its end, where the products are that the player lacks.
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
