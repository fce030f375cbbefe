#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/animation_controller.h"
#include "engine/scene/bound_operation.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

#include <cstdlib>
#include <gtest/gtest.h>

// Every file that designers write is read once; each fault is an error in the log that names file and line.
class ContentTest : public testing::Test
{
protected:
    void CheckFiles(const char* folder, void (*read)(const std::string& name))
    {
        const std::vector<std::string> files = Content::List(folder, ".json");
        EXPECT_FALSE(files.empty()) << folder;
        for (const std::string& path : files)
        {
            std::string name = path.substr(std::string(folder).size() + 1);
            name.resize(name.size() - std::string(".json").size());
            Log::Capture log;
            try
            {
                read(name);
            }
            catch (const Error& error)
            {
                ADD_FAILURE() << error.what();
            }
            EXPECT_EQ(log.Text(Severity::Warning), "") << path;
        }
    }

    FrameLoop loop;
    World world;
};

TEST_F(ContentTest, Templates)
{
    CheckFiles("templates", [](const std::string& name) { Templates::Get(name); });
}

TEST_F(ContentTest, Scenes)
{
    CheckFiles("scenes", [](const std::string& name)
               { Templates::Build(Content::ReadJson("scenes/" + name + ".json"), name)->DestroyNow(); });
}

// What the buttons of a panel name must be there: nobody else will offer it.
TEST_F(ContentTest, OperationsOfPanels)
{
    CheckFiles("templates/panels",
               [](const std::string& name)
               {
                   for (Component* component : Templates::Get("panels/" + name)->FindAll<Component>())
                       for (const FieldInfo& field : component->GetClass().Fields())
                           if (field.type == &TypeOf<BoundOperation>())
                               reinterpret_cast<BoundOperation*>(static_cast<char*>(dynamic_cast<void*>(component)) +
                                                                 field.offset)
                                   ->Check(*component);
               });
}

TEST_F(ContentTest, Settings)
{
    CheckFiles("settings",
               [](const std::string& name)
               {
                   const ClassInfo* type = ClassRegistry::Find(name);
                   if (type && !type->IsAbstract()) // a plain record is read by who owns it
                       SettingsAssets::Get(name);
               });
}

TEST_F(ContentTest, Animations)
{
    CheckFiles("animations", [](const std::string& name) { AnimationController::Get(name); });
}

// The game took these pictures itself, of what may look otherwise by now. Each script tells which, and what to do.
TEST(PicturesTest, NoneIsOld)
{
    for (const std::string script : {"cities.py", "lessons.py"})
    {
        const std::string tellWhichAreOld = "python3 " SOURCE_FOLDER "/tools/pictures/" + script + " 2>&1";
        EXPECT_EQ(std::system(("! " + tellWhichAreOld + " | grep .").c_str()), 0);
    }
}

// The build makes content anew when something changes that a script has noted: also what it looked for in vain.
TEST(MadeContentTest, NotesWhatMayComeOrGo)
{
    EXPECT_EQ(std::system("python3 -c \"import sys; sys.path.append('" SOURCE_FOLDER "/tools')\n"
                          "from content import WRITTEN, exists, read\n"
                          "assert exists('theme.json') and not exists('stories/later.json')\n"
                          "assert read == {WRITTEN / 'theme.json', WRITTEN / 'stories'}, read\""),
              0);
}
