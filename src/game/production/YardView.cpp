#include "game/production/YardView.h"

#include "engine/ui/Templates.h"
#include "game/ui/WindowClass.h"

void YardView::Read(const AddonParts& parts) {
    YardContent = parts.Find("YardContent");
    const Attributes& values = parts.Values();
    Spread = values.Number("spread", 1);
    Cells = values.Text("cells");
    CellHeight = values.Number("cell", 1);
    FirstCell = values.Pair("first");
    Rests = values.Flag("rests");
    Tool = values.Text("tool");
    Sound = values.Text("sound");
    Animal = values.Text("animal");
}

template Component& AddNamed<YardView>(Object&);
