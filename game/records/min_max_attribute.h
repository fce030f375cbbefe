#pragma once

// The lowest and the highest value of a range.
struct MinMaxAttribute
{
    float MinLimit = 0;
    float MaxLimit = 1;
};
