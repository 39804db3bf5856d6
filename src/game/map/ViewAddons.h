#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Names.h"
#include "engine/Object.h"

class BuildingView;

// Finds the parts of a view that an add-on's element in the kind's template names: <HiveView Bee="bee1"/>.
class AddonParts {
 public:
    AddonParts(const Attributes& attributes, Object& content) : _attributes(attributes), _content(content) {}
    Object* Find(std::string_view attribute) const;                  // null when the attribute or the part is missing
    std::vector<Ref<Object>> All(std::string_view attribute) const;  // for several names, separated by blanks
    Ref<WorldText> Text(std::string_view attribute) const;
    const Attributes& Values() const { return _attributes; }

 private:
    const Attributes& _attributes;
    Object& _content;
};

// Switches between two looks of a building: the parts that the template names in `show`, and those in `hide`.
class TwoLooks {
 public:
    void Read(const AddonParts& parts);
    void Show(bool first);

 private:
    std::vector<Ref<Object>> _first, _second;
};

// An extra of the view that only some kinds of building have. It is a component of the view's object.
class ViewAddon : public Component {
 public:
    BuildingView& MainView() const;
    virtual void Read(const AddonParts& parts) {}
    virtual void AfterInit() {}  // called when the view has its Building
    virtual void OnBuildingStartDrag() {}
    virtual void OnBuildingStopDrag() {}
};

// The add-ons that templates may name; the table stands in game/farm/Behaviours.cpp.
std::span<const TemplateClass> ViewAddonClasses();

// ---- add-ons that several features use; the others are in the files of the behaviours that control them

// A place for bubbles above the building; not shown on a friend's farm unless AlwaysShow.
class AlertsView final : public ViewAddon {
 public:
    Ref<Object> AlertsContent;
    bool AlwaysShow = false;
    void AlertsContentSetActive(bool state);    // shows or hides the bubbles
    static AlertsView& Of(BuildingView& view);  // makes one above the building when the template has none

    void Read(const AddonParts& parts) override;
    void Start() override { AlertsContentSetActive(true); }
    void OnBuildingStartDrag() override { AlertsContentSetActive(false); }
    void OnBuildingStopDrag() override { AlertsContentSetActive(true); }
};

// A part that is hidden while the building is moved.
class InfoView final : public ViewAddon {
 public:
    Ref<Object> InfoContent;
    void AlertsContentSetActive(bool state);  // shows or hides InfoContent

    void Read(const AddonParts& parts) override;
    void Start() override { AlertsContentSetActive(true); }
    void OnBuildingStartDrag() override { AlertsContentSetActive(false); }
    void OnBuildingStopDrag() override { AlertsContentSetActive(true); }
};

// Shows whether the building is working or idle.
class ProduceView final : public ViewAddon {
 public:
    void ProduceStart() { Show(true); }
    void ProduceStop() { Show(false); }
    void Read(const AddonParts& parts) override;
    void Start() override;

 private:
    void Show(bool produces);
    TwoLooks _looks;
    bool _isProduce = false;
};

// A fence, which joins with fences of the same kind beside it.
class FenceView final : public ViewAddon {
 public:
    void Refresh();
    void Read(const AddonParts& parts) override;
    void Awake() override;

 private:
    Ref<Object> _left, _right;
};
