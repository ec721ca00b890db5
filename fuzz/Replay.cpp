// Stands in for libFuzzer's main: feeds a fuzz target each file of a folder once.

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size);

// The targets with a mutator of their own link against this, and a replay never mutates.
extern "C" size_t LLVMFuzzerMutate(uint8_t*, size_t size, size_t)
{
    return size;
}

int main(int argc, char** argv)
{
    if (argc != 2 || !std::filesystem::is_directory(argv[1]))
    {
        std::fprintf(stderr, "usage: %s FOLDER-OF-SEEDS\n", argv[0]);
        return 2;
    }

    for (const auto& seed : std::filesystem::directory_iterator(argv[1]))
    {
        std::printf("%s\n", seed.path().filename().c_str());
        std::ifstream file(seed.path(), std::ios::binary);
        const std::vector<uint8_t> bytes(std::istreambuf_iterator<char>(file), {});
        LLVMFuzzerTestOneInput(bytes.data(), bytes.size());
    }
    return 0;
}
