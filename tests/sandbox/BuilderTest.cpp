#include "tests/support/Paths.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

TEST(Builder, AMistakeInALayoutIsReportedWithFileAndLine)
{
    struct Case
    {
        const char* source;
        const char* error;
    };
    const Case cases[] = {
        {"layout a.uif\n    Buton X\n", "bad.layout:2: Buton: no such control"},
        {"layout a.uif\n\n    Image colour=#ffffff\n", "bad.layout:3: Image: the option \"colour\""},
        {"layout a.uif\n  Image\n", "bad.layout:2: Image: indent by four"},
        {"layout a.uif w=10\n    row\n        for i 1..3\n            Icon A{i} w={i*2}\n",
         "bad.layout:1: layout: its contents need 20 x 0"},
        {"define red\n    Image tint=red\nlayout a.uif\n    red\n",
         "bad.layout:4: Image: \"red\" is not a colour"},
    };

    const std::filesystem::path folder = BuildFolder() / "builder-test";
    std::filesystem::create_directories(folder / "layouts");
    for (const Case& c : cases)
    {
        std::ofstream(folder / "layouts/bad.layout") << c.source;
        const std::string command = fmt::format("'{0}' layouts '{1}' '{1}' 2>'{1}/errors'",
                                                (BuildFolder() / "make_sample").string(), folder.string());
        EXPECT_NE(std::system(command.c_str()), 0) << c.source;

        std::ostringstream errors;
        errors << std::ifstream(folder / "errors").rdbuf();
        EXPECT_THAT(errors.str(), testing::HasSubstr(c.error));
    }
}
