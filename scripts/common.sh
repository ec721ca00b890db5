# What ./play and ./check share. They run it from the root of the repository.

step() { printf '\n== %s\n' "$*"; }

install_packages() {
    local package missing=() sudo=()
    for package in $(sed 's/#.*//' packages.txt); do
        dpkg-query -W -f='${db:Status-Status}\n' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    step "Installing ${missing[*]}"
    [ "$(id -u)" = 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -qq
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
}

# build PRESET [TARGET...]
build() {
    local preset=$1
    shift
    step "Building ($preset)"
    cmake --preset "$preset" --log-level=WARNING >/dev/null
    cmake --build --preset "$preset" ${1:+--target "$@"}
}

# wait_for WHAT COMMAND...  Fails when the command has not succeeded within a minute.
wait_for() {
    local what=$1 deadline=$((SECONDS + 60))
    until "${@:2}"; do
        [ $SECONDS -lt $deadline ] || { echo "Waited in vain for $what." >&2; return 1; }
        sleep 0.02
    done
}

# start_stand_in LOG  Sets address, port, account and password, and messenger to the port of the messenger's server.
start_stand_in() {
    : >"$1"
    "${BUILD:-build/release}/stand_in_server" >"$1" &
    wait_for "the stand-in server" test -s "$1"
    read -r address port account password <"$1"
    wait_for "the messenger's port" grep -q "^The messenger's server" "$1"
    messenger=$(sed -n "s/^The messenger's server is at port \([0-9]*\).*/\1/p" "$1")
}

# start_client INSTALLATION  Does what a launcher would, and sets client to the process id.
start_client() {
    sed -i -E "/^\[MESSENGER\]/,/^\[WEB\]/{s/^;?ADDRESS=.*/ADDRESS=$address/;s/^;?PORT=.*/PORT=$messenger/}" "$1/Server.ini"
    "$1/client" '!QorvaBelmintStartup~#' XPROCESS "$address" "$port" &
    client=$!
}

stop_jobs() {
    jobs -p | xargs -r kill 2>/dev/null || true
    wait
}
