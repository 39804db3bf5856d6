#include "records/Player.h"

template const FieldList& Fields::Of<Net::AuthResponse::Player>();
