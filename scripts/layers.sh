#!/usr/bin/env bash
# Fails when a file under src includes a row above its own, the sandbox, or a system library that
# only the platform layer may see. docs/architecture.md has the rows.
set -euo pipefail
cd "$(dirname "$0")/../src"

rows=("base" "platform" "data net settings input" "engine/core"
      "engine/character engine/world engine/fx engine/sound" "ui" "world" "windows" "packets" "procedures" "app")
system='SDL|epoxy/|GL/|AL/|asio|sndfile|ft2build|fontconfig|stb|sys/|unistd|fcntl|dirent|netinet|arpa/|filesystem|fstream'

# The forbidden includes of a folder, as "file:#include ...".
find_forbidden() { [ ! -d "$1" ] || grep -rE "^#include $2" "$1" || true; }

above="sandbox|tests"
found=$(for ((row = ${#rows[@]} - 1; row >= 0; row--)); do
    for folder in ${rows[row]}; do
        find_forbidden "$folder" "\"($above)/"
        [ "$folder" = platform ] || find_forbidden "$folder" "<($system)"
    done
    above+="|${rows[row]// /|}"
done)
[ -z "$found" ] || { echo "$found" && exit 1; }
