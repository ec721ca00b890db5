#include "app/Application.h"
#include "base/CodePage.h"

#include <vector>

int main(int argc, char** argv)
{
    std::vector<std::string> arguments;
    for (int i = 1; i < argc; ++i)
        arguments.push_back(cp949::FromUtf8(argv[i]));

    Application application(arguments);
    while (application.Step())
    {}
    return application.GetExitCode();
}
