#include "platform/objects/Template.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

TEST(AuthoredFiles, TemplatesAndScenesHaveNoErrors)
{
    World world;
    for (const std::string& name : Template::Names())
        Template::Get(name);
    for (const std::string& scene : Template::SceneNames())
        Template::OfScene(scene);
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
}
