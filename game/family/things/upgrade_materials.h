#pragma once

#include <string>
#include <vector>

// What one step of an upgrade takes.
struct UpgradeMaterial
{
    int cards = 0;
    int tokens = 0;
};

// The column "upgradematerial" of a table: [25|3] or 25 a step, N/A where nobody gets any further. Read once a table;
// empty, and the log says so, when the table has none.
const std::vector<UpgradeMaterial>& GetUpgradeMaterials(const std::string& table);
