#pragma once

#include "engine/scene/component.h"

// Beside a RowLayout: its parts follow one another as the player reads, so from right to left in Arabic.
//     "RowLayout": { "spacing": 8 }, "ReadingOrder": {}
class ReadingOrder : public Component
{
public:
    static void Describe(Class<ReadingOrder>& c);

    void Refresh(); // the language is another

protected:
    void OnEnable() override { Refresh(); }

private:
    bool isRightToLeft = false; // as the row stands now
};
