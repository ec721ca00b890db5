#include "app/Application.h"
#include "base/CodePage.h"

#include <algorithm>
#include <cstring>
#include <vector>

int main(int argc, char** argv)
{
    std::vector<std::string> arguments;
    for (int i = 1; i < argc; ++i)
    {
        arguments.push_back(cp949::FromUtf8(argv[i]));
        // One of them may be the key to log in with, and everybody on the machine can read them.
        std::fill_n(argv[i], std::strlen(argv[i]), '\0');
    }

    Application application(arguments);
    while (application.Step())
    {}
    return application.GetExitCode();
}
