#!/usr/bin/env bash
# Fails when a file under src includes a row above its own, the sandbox, or a system library that
# only the platform layer may see. docs/architecture.md has the rows.
set -euo pipefail
cd "$(dirname "$0")/../src"

rows=("base" "platform" "data net settings input" "engine/core"
      "engine/character engine/world engine/fx engine/sound" "ui" "procedures world packets windows" "app")
system='SDL|epoxy/|GL/|AL/|asio|sndfile|ft2build|fontconfig|stb|sys/|unistd|fcntl|dirent|netinet|arpa/|filesystem|fstream'

status=0
forbid() {
    [ ! -d "$1" ] || ! grep -rnE "^#include $2" "$1" || status=1
}

above="sandbox|tests"
for ((row = ${#rows[@]} - 1; row >= 0; row--)); do
    for folder in ${rows[row]}; do
        forbid "$folder" "\"($above)/"
        [ "$folder" = platform ] || forbid "$folder" "<($system)"
    done
    above+="|${rows[row]// /|}"
done
exit $status
