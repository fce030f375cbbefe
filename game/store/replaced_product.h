#pragma once

#include <string>

template <class T>
class Class;

// Whose place a product takes on the shelf while a remote value is 1:
//     "replaces": { "product": "piano", "abTestingTarget": "iap_price_gold_ultra" }
struct ReplacedProduct
{
    static void Describe(Class<ReplacedProduct>& c);

    bool IsNow(std::string_view id) const;

    std::string product; // empty: it has a place of its own
    std::string abTestingTarget;
};
