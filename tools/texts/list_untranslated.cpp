// Tells ./check which texts a language still has in English: list_untranslated content/texts/Loc_Strings.tsv

#include "game/ui/texts/loc_check.h"

#include <cstdio>
#include <fstream>
#include <iterator>

int main(int count, char** arguments)
{
    std::ifstream file(count == 2 ? arguments[1] : "");
    const std::string table{std::istreambuf_iterator<char>(file), {}};
    if (table.empty())
    {
        std::fprintf(stderr, "list_untranslated TABLE\n");
        return 1;
    }
    for (const std::string& language : ListTextsLeftInEnglish(table))
        std::printf("Still in English: %s\n", language.c_str());
}
