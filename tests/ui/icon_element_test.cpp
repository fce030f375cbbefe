/*
 * Checks that an icon shows the picture last asked for, dressed to suit its rarity and display
 * type, and that the addresses the game makes up for icons lead to pictures. Loading by address
 * takes time while setting directly does not, so much of this is about requests that overtake each
 * other. Each icon test places a widget on the canvas, asks for something, runs the loop and
 * compares the names of the pictures its parts show. The tests of the constants need no canvas:
 * they work on the addresses alone.
 */
#include "engine/scene/settings_assets.h"
#include "engine/ui/picture_index.h"
#include "game/records/capo.h"
#include "game/records/global_state.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_icon_element.h"
#include "game/ui/widgets/ui_runtime_ui_atlas_image.h"
#include "tests/ui_engine/canvas_fixture.h"

// Use or the test itself must set the icon before Part is called, as Part looks below it unless
// told otherwise.
class IconElementTest : public CanvasTest
{
protected:
    UI_IconElement& Use(const char* widget)
    {
        icon = &Instantiate(widget, &canvas->GetObject());
        return icon->Need<UI_IconElement>();
    }

    // What a part of the widget shows; "-" when nothing.
    std::string Part(const char* path, SceneObject* of = nullptr)
    {
        SceneObject* part = (of ? of : icon)->FindChild(path);
        Image& image = part->Need<Image>();
        // A hidden object and a disabled image both count as showing nothing. As each part gives a
        // plain text, a test can join several and compare them at once.
        return part->IsActive() && image.IsEnabled() ? image.PictureName() : "-";
    }

    void Load(UI_IconElement& element, const char* address, std::optional<Rarity> rarity = {})
    {
        // The task is let go rather than awaited; the tenth of a second after it is what gives the
        // picture time to arrive.
        element.LoadIcon(address, rarity).Forget();
        loop.Run(0.1);
    }

    Log::Capture log;
    SceneObject* icon = nullptr;
};

TEST_F(IconElementTest, RaritiesDressTheIcon)
{
    UI_IconElement& element = Use("widgets/icon");
    Task<> loading = element.LoadIcon("S_Icn_Briefcase_02", Rarity::Epic);
    // No time has run yet, so the request is still open and the icon must show nothing rather than
    // a picture not yet there.
    EXPECT_FALSE(loading.IsDone());
    EXPECT_EQ(Part("Icon"), "-");
    loop.Run(0.1);
    EXPECT_TRUE(loading.IsDone());
    EXPECT_EQ(Part("Icon"), "S_Icn_Briefcase_02");
    EXPECT_EQ(Part("Background"), "background_epic");
    EXPECT_EQ(Part("Border"), "border_epic");
    EXPECT_EQ(Part("Pip"), "pip_epic");

    // The same picture with another rarity and shape: it is already there, so the task must be
    // done at once, without running the loop.
    EXPECT_TRUE(element.LoadIcon("S_Icn_Briefcase_02", Rarity::Rare, IconDisplayType::Rounded).IsDone());
    EXPECT_EQ(Part("Icon"), "S_Icn_Briefcase_02");
    EXPECT_EQ(Part("Border"), "border_round_rare");

    // A display type set on the element outweighs the one passed with a later icon: Rounded is
    // asked for in the next line, yet the card pictures appear.
    element.SetDisplayType(IconDisplayType::Card);
    element.SetIconDirectly("icon_gun", Rarity::Legendary, IconDisplayType::Rounded);
    EXPECT_EQ(Part("Icon"), "icon_gun");
    EXPECT_EQ(Part("Background"), "card_legendary");
    EXPECT_EQ(Part("Border"), "card_border_legendary");

    Load(element, "");
    EXPECT_EQ(Part("Icon"), "-");
    EXPECT_EQ(Part("Background"), "background_common"); // as designed
}

TEST_F(IconElementTest, EmptyOnesMayLoseTheirBackground)
{
    // The first members name children that play a part in the widget; the last one lets an icon
    // without a picture drop its background.
    icon = &Add(R"({"UI_IconElement": {"rarityBackgroundImage": "Background", "rarityBorderImage": "Border",
                        "rarityBackgroundMask": "Mask", "disableRarityBgOnEmpty": true},
                    "children": {"Background": {"Image": {"picture": "white"}}, "Border": {"Image": {"picture": "ring"}},
                                 "Mask": {"Image": {"picture": "circle"}}}})");
    auto& element = icon->Need<UI_IconElement>();
    Load(element, "");
    // Background and mask each give "-" and the border keeps its "ring", so only the first two are
    // taken away. A rarity given along with the empty address brings them back.
    EXPECT_EQ(Part("Background") + Part("Mask") + Part("Border"), "--ring");
    Load(element, "", Rarity::Rare);
    EXPECT_EQ(Part("Background"), "background_rare");
    EXPECT_EQ(Part("Mask"), "rounded");
}

TEST_F(IconElementTest, TheLastRequestIsShown)
{
    UI_IconElement& element = Use("widgets/icon");
    // No time runs between the two requests, so the first is still open when the second is made.
    // Whichever finishes last, the second must win.
    element.LoadIcon("S_Icn_Briefcase_01").Forget();
    Load(element, "S_Icn_Briefcase_02");
    EXPECT_EQ(Part("Icon"), "S_Icn_Briefcase_02");

    // Here the second request asks for the picture that was showing before the first. It must
    // still put an end to the first, or the wrong picture would arrive later.
    element.LoadIcon("S_Icn_Briefcase_01").Forget();
    Load(element, "S_Icn_Briefcase_02"); // what was there before
    EXPECT_EQ(Part("Icon"), "S_Icn_Briefcase_02");

    element.LoadIcon("S_Icn_Briefcase_01").Forget();
    Load(element, "");
    EXPECT_EQ(Part("Icon"), "-");

    element.LoadIcon("S_Icn_Briefcase_01").Forget();
    // Setting a picture directly also has to overrule a request that is still open.
    element.SetIconDirectly("icon_gun");
    loop.Run(0.1);
    EXPECT_EQ(Part("Icon"), "icon_gun");

    element.LoadIcon("S_Icn_Briefcase_01").Forget();
    // The icon dies while its picture is loading; the loop then runs on, and the late end of the
    // load must not cause an error.
    icon->DestroyNow();
    loop.Run(0.1);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(IconElementTest, UnknownIconsHaveAFace)
{
    UI_IconElement& element = Use("widgets/icon");
    Load(element, "S_Icn_Nobody");
    // An address without a picture gets a portrait in its place and leaves exactly one warning in
    // the log.
    EXPECT_EQ(Part("Icon"), "S_Icn_Capo_Rare_001");
    EXPECT_EQ(log.Count(Severity::Warning), 1);
}

TEST_F(IconElementTest, ChildrenAndPortraitsShowTheSame)
{
    // The element passes its icon on: to "Small", an icon widget of its own, and to the images "A"
    // and "B". "B" differs by IgnoreOwned, so it shows the same picture but stays in colour when
    // the others turn grey.
    icon = &Add(R"({"UI_IconElement": {"iconImage": "Icon", "childElements": ["Small"], "runtimeImages": ["A", "B"]},
                    "children": {"Icon": {"Image": {}}, "Small": {"use": "widgets/icon"},
                                 "A": {"Image": {}, "UI_RuntimeUIAtlasImage": {}},
                                 "B": {"Image": {}, "UI_RuntimeUIAtlasImage": {"IgnoreOwned": true}}}})");
    auto& element = icon->Need<UI_IconElement>();
    Load(element, "S_Icn_Capo_Epic_003", Rarity::Epic);
    for (const char* part : {"Icon", "Small/Icon", "A", "B"})
        EXPECT_EQ(Part(part), "S_Icn_Capo_Epic_003") << part;
    EXPECT_EQ(Part("Small/Border"), "border_epic");

    element.SetGreyscale(true);
    EXPECT_EQ(icon->FindChild("Icon")->Need<Image>().grey, 1);
    EXPECT_EQ(icon->FindChild("A")->Need<Image>().grey, 1);
    EXPECT_EQ(icon->FindChild("B")->Need<Image>().grey, 0);
    element.SetGreyscale(false);
    EXPECT_EQ(icon->FindChild("Icon")->Need<Image>().grey, 0);

    element.UnloadIcon();
    EXPECT_EQ(Part("Icon") + Part("Small/Icon"), "--");
}

// Whatever amount, grade or rarity the game asks an icon for, there is a picture.
TEST(UIConstantsTest, AllIconAddressesHavePictures)
{
    auto constants = SettingsAssets::Get<UI_ConstantSettings>();
    std::vector<std::string> addresses;
    for (Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
    {
        addresses.push_back(constants->GetCapoTokenIconAddress(rarity));
        // The rarity is turned into a briefcase type by its number, so the two enums have to keep
        // the same order.
        addresses.push_back(Icons().GetBriefcase(EBriefcaseType(rarity)));
        // Zero is among the amounts on purpose: it may lie below the first step and still needs a
        // picture.
        for (int quantity : {0, 1, 10, 1000})
            addresses.push_back(constants->GetCapoTokenBundleIconAddress(quantity, rarity));
    }
    for (double amount : {0.0, 60.0, 1e9})
        addresses.push_back(constants->GetSoftCurrencyBundleIconAddress(amount));
    addresses.insert(addresses.end(), constants->loyaltyIcons.begin(), constants->loyaltyIcons.end());
    for (const std::string& address : addresses)
        EXPECT_TRUE(PictureIndex::Find(address)) << address;

    EXPECT_EQ(constants->GetCapoTokenIconAddress(Rarity::Legendary), "S_Icn_Token_04");
    // A number outside the enum must get an answer too, and not a failure.
    EXPECT_EQ(Icons().GetBriefcase(EBriefcaseType(99)), "");
}

TEST(UIConstantsTest, TheLastStepThatIsReachedGivesTheSize)
{
    // Made here and not taken from the settings, so that the steps are known and changing them
    // touches nobody else.
    UI_ConstantSettings constants;
    constants.capoTokensIconBundleAddressFormat = "[Rarity]-[Size]";
    constants.softCurrencyIconBundleAddressFormat = "[Size]";
    constants.capoTokensFloorBundleSizes = {{1, "S"}, {10, "M"}, {50, "L"}};
    // 49 has reached 1 and 10 but not 50, so it gives "M"; 50 itself already gives "L". 0 has
    // reached none and falls back to the first, "S".
    for (auto [quantity, size] : {std::pair(0, "S"), {10, "M"}, {49, "M"}, {50, "L"}, {999, "L"}})
        EXPECT_EQ(constants.GetCapoTokenBundleIconAddress(quantity, Rarity::Rare), Format("Rare-{0}", size));
    // 60 reaches both steps, and the one later in the list wins although it is the smaller. The
    // steps must therefore be listed from low to high to give sensible sizes.
    constants.capoTokensFloorBundleSizes = {{50, "L"}, {1, "S"}};
    EXPECT_EQ(constants.GetCapoTokenBundleIconAddress(60, Rarity::Rare), "Rare-S");

    constants.currencyMinutesFloorBundleSizes = {{0, "A"}, {60, "B"}};
    CityIncome::CurrencyPerMinute_NonZero = 10;
    // The steps are minutes of income: at 10 a minute, 599 is worth 59.9 minutes and stays at "A",
    // while 600 is worth exactly 60 and reaches "B".
    EXPECT_EQ(constants.GetSoftCurrencyBundleIconAddress(599), "A");
    EXPECT_EQ(constants.GetSoftCurrencyBundleIconAddress(600), "B");
    // The income is shared by the whole program, so it does not stay at 10 for later tests.
    CityIncome::CurrencyPerMinute_NonZero = 1;
}
