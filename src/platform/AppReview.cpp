#include "platform/AppReview.h"

#include "platform/EventFile.h"

std::shared_ptr<AppReview::Flow> AppReview::Request() { return std::make_shared<Flow>(Flow{true, true}); }

std::shared_ptr<AppReview::Flow> AppReview::Launch(const Flow&) {
    WriteEvent("reviews", "shown");
    return std::make_shared<Flow>(Flow{true, true});
}
