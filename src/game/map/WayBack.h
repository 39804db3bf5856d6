#pragma once

namespace Net::Static {
struct ProductData;
}

// Leads the player to where a product is made. If a visitor's window is open, a sign at the edge of the screen then leads back
// to the visitor.
void GoToProductAndBack(const Net::Static::ProductData& product);
