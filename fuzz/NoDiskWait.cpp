// A target saves files thousands of times a second, and none of them has to outlast a power cut.
extern "C" int fsync(int)
{
    return 0;
}
