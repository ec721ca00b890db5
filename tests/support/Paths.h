#pragma once

#include <filesystem>

// The built sample installation. Tests only read it; one that writes takes a TempInstallation.
std::filesystem::path SampleInstallation();
// This build's folder, for scratch files.
std::filesystem::path BuildFolder();
std::filesystem::path SourceFolder();
// Where the picture of this name goes ("login.png", "windows/bag.png"); its folder is made.
std::filesystem::path ShotPath(const std::filesystem::path& name);
