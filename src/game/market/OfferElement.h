#pragma once

#include "game/ui/BaseElement.h"
#include "records/Consum.h"

namespace Net::Static {
struct ProductData;
}

// Base class of the cards for goods that others sell. It shows the goods with their price, or that they are sold; a short tap
// shows a description. Its template is <OfferCard/>.
class OfferElement : public BaseElement {
 public:
    void OnEnable() override;
    void OnShortTap() override;

 protected:
    enum class Look { Offered, Waiting, Sold, Locked };  // Waiting: it can't be bought at the moment
    void Show(const Net::AuthResponse::Consum& goods, const Net::AuthResponse::Consum& price, Look look);
    void Tell(const std::string& text) const;  // shows a text that rises from the card
    Vec3 Place() const;                        // on the screen

    const Net::Static::ProductData* _product = nullptr;

 private:
    void ShowPrice();

    Net::AuthResponse::Consum _goods, _price;
};
