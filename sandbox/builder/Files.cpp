// Text files that go into the installation as they are, but in the client's code page.

#include "base/CodePage.h"
#include "sandbox/builder/Build.h"

void BuildFiles(const Build& build)
{
    for (const auto& file : build.Sources(""))
        build.Write(file.lexically_relative(build.SourceFolder()).string(),
                    AsBytes(cp949::FromUtf8(ReadSource(file))));
}
