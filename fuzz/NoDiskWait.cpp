// A target saves files thousands of times a second, and none of them has to outlast a power cut.

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>

extern "C" int fsync(int)
{
    return 0;
}

// A file system may write a file out when it takes the place of another.
extern "C" int rename(const char* from, const char* to) noexcept
{
    if (access(from, F_OK) == 0)
        unlink(to);
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}
