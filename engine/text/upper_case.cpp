/*
 * Converts to UTF-16, lets ICU apply the case rules of the language, and converts back.
 */
#include "engine/text/upper_case.h"

#include "engine/core/text.h"

#include <unicode/ustring.h>

std::string UpperCase(std::string_view text, std::string_view language)
{
    std::u16string source = ToUtf16(text);
    std::u16string upper(source.size() * 3, u'\0'); // no letter grows beyond three
    UErrorCode status = U_ZERO_ERROR;
    int length = u_strToUpper(upper.data(), int(upper.size()), source.data(), int(source.size()),
                              std::string(language).c_str(), &status);
    // The length is that of the result, 7 for "Straße"; on failure the text becomes empty.
    upper.resize(U_SUCCESS(status) ? std::size_t(length) : 0);
    return ToUtf8(upper);
}
