#pragma once

#include <cstdint>
#include <string_view>

#include "base/Vector.h"
#include "records/Consum.h"
#include "rules/TaskType.h"

// Tells the tasks, achievements and seasons what the player has done, and where, so that their signs fly from there. The server
// counts the same by itself: whatever is told here must also be told by its handler.
namespace TaskUtils {

// Where what is being counted happened.
struct TaskPlace {
    Vec3 Position;
    bool IsUI = false;
};
inline TaskPlace Place;

void ProcessByType(TaskType type, std::int64_t amount, Vec3 position, bool isUI = false, std::string_view payload = {},
                   bool checkUniq = false);
// After a building of the kind was bought, or removed for good: how many there are now.
void ProcessBuildsMaxTask(std::string_view buildId, Vec3 position, bool isUI = false);
// A product was put up for sale; before it is noted among those sold.
void ProcessSellUnique(std::string_view productType, Vec3 position, bool isUI = false);

void AddConsum(const Consum& gained, Vec3 position, bool isUI = false);
void AddConsum(const Consums& gained, Vec3 position, bool isUI = false);
void RemoveConsum(const Consum& spent, Vec3 position, bool isUI = false);
void RemoveConsum(const Consums& spent, Vec3 position, bool isUI = false);

}  // namespace TaskUtils
