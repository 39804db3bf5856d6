#pragma once

#include "engine/Names.h"
#include "engine/World.h"
#include "rules/Seasons.h"

class BaseElement;

// The card of one stage of the season: its rewards, and its tasks or the time when it opens. The card of the current stage is
// wider.
class SeasonStageElement final : public Component {
 public:
    void Awake() override;
    void Init(std::int64_t level, const Net::Static::SeasonData& season);
    void UpdateTimer();  // call it once a second
    BaseElement* FindReward(std::string_view type) const;

 private:
    void Redraw();
    void ShowReward(bool ofPass);
    void ShowDone();
    void ShowLocked();
    void ShowTasks();
    void GetReward(bool ofPass);
    Object& MakeBody(const char* part);

    const SeasonUtils::SeasonStage* Stage() const;  // looked up each time, as the season's record may be replaced at any time

    std::int64_t _level = 0;
    std::string _design;
    std::int64_t _skipPrice = 0, _opens = 0;
    Ref<Label> _countdown;  // shows the time until the stage opens
};
