/*
 * Checks the JSON parser and its writer against each other, then the places that errors and values
 * report. Plain JSON is the default; JsonStyle::Content also takes comments and a comma after the
 * last element.
 */
#include "engine/core/json.h"

#include <gtest/gtest.h>

TEST(Json, WhatIsReadIsWrittenTheSame)
{
    // Members keep their order, 1.0 keeps its fraction, and whole numbers keep every digit up to
    // the ends of the signed and unsigned 64-bit ranges, which a double could not do.
    for (const char* text :
         {R"({"b":1,"a":[true,false,null],"c":{"x":"ä\"\\\n"}})", "9223372036854775807", "-9223372036854775808",
          "18446744073709551615", "0.1", "1.0", "1e+300", "-2.5", "[]", "{}", "[[],{}]", R"("\u0001")"})
        EXPECT_EQ(Json::Parse(text).Dump(), text);
    EXPECT_EQ(Json::Parse(R"("\ud83d\ude00\u00e4")").AsText(), "😀ä");
    // Widened to a double first, this would show the digits of the float's error.
    EXPECT_EQ(Json(0.1f).Dump(), "0.1");
}

TEST(Json, ErrorsNameTheirPlace)
{
    struct Case
    {
        const char* text;
        const char* message;
    };
    // Line and column count from 1. Where the text ends too early, the place is one past its last
    // character.
    for (auto [text, message] :
         {Case{"{\n  \"a\" 1}", "city.json:2:7: expected ':'"}, Case{"[1,\n2", "city.json:2:2: expected ',' or ']'"},
          Case{"", "city.json:1:1: expected a value"},
          Case{"{\"a\":1,}", "city.json:1:8: expected a member's name in quotes"},
          Case{"1 2", "city.json:1:3: expected nothing more after the value"},
          Case{"\"abc", "city.json:1:5: expected the end of a text"},
          Case{"01x", "city.json:1:3: expected nothing more after the value"},
          Case{"-", "city.json:1:1: expected a value"}})
    {
        try
        {
            Json::Parse(text, "city.json");
            ADD_FAILURE() << text;
        }
        catch (const JsonError& error)
        {
            EXPECT_STREQ(error.what(), message);
        }
    }
    // Nesting this deep must end in an error and not use up the stack.
    EXPECT_THROW(Json::Parse(std::string(100000, '[')), JsonError);
}

TEST(Json, ContentHasCommentsAndValuesKnowTheirLine)
{
    Json json =
        Json::Parse("// the corner\n{ /* two\nlines */ \"lamp\": [1, 2,], }", "corner.json", JsonStyle::Content);
    EXPECT_EQ(json["lamp"].Location(), "corner.json:3");
    EXPECT_EQ(json["lamp"].Elements().size(), 2u);
    EXPECT_THROW(Json::Parse("{} // no"), JsonError);
}
