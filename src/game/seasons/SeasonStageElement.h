#pragma once

#include "engine/Names.h"
#include "engine/World.h"
#include "rules/Seasons.h"

class BaseElement;

// One stage among the others: what it asks, what it gives, and when it opens. The present one is wide and shows its tasks.
class SeasonStageElement final : public Component {
 public:
    void Awake() override;
    void Init(std::int64_t level, const Net::Static::SeasonData& season);
    void UpdateTimer();  // once a second
    BaseElement* FindReward(std::string_view type) const;

 private:
    void Redraw();
    void ShowReward(bool ofPass);
    void ShowDone();
    void ShowLocked();
    void ShowTasks();
    void GetReward(bool ofPass);
    Object& MakeBody(const char* part);

    const SeasonUtils::SeasonStage* Stage() const;  // the season's record may be replaced at any time

    std::int64_t _level = 0;
    std::string _design;
    std::int64_t _skipPrice = 0, _opens = 0;
    Ref<Label> _countdown;  // until it opens
};
