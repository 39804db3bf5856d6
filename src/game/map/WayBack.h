#pragma once

namespace Net::Static {
struct ProductData;
}

// To where a product is made. Who asked a visitor's window for it finds back by a sign at the edge of the screen.
void GoToProductAndBack(const Net::Static::ProductData& product);
