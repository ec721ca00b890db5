#!/usr/bin/env bash
# Plays the real program in a window of the present display: logs in, enters the world, and ends it.
# It is the release build unless BUILD names another folder.
set -euo pipefail
cd "$(dirname "$0")/.."
source scripts/common.sh

# A copy with the settings as they are shipped, whatever has been played in the installation.
game=${BUILD:-build/release}/smoke
rm -rf "$game"
cp -al "${BUILD:-build/release}/game" "$game"
rm -rf "$game"/{userdata,*Log.txt,RED_Izidoriv.ini}
cp sandbox/content/files/RED_Izidoriv.ini "$game"
served=$game/stand_in.log

finish() {
    [ $? = 0 ] || tail -n 40 "$served" "$game/Log.txt" >&2
    stop_jobs
}
trap finish EXIT

# Without a window manager, the keys go to the window under the pointer.
xdotool mousemove 640 200
start_stand_in "$served"
started=$(date +%s%3N)
SDL_AUDIODRIVER=dummy start_client "$game"
wait_for "the greeting" grep -q "greeted" "$served"

# The middle of the screen is black until the first picture.
shows_picture() { [ "$(import -window root -crop 64x64+608+480 -format '%[fx:maxima > 0]' info:)" = 1 ]; }
wait_for "the log-in screen" shows_picture
milliseconds=$(($(date +%s%3N) - started))

window=$(xdotool search --onlyvisible --name 'Zaza Online')
xdotool windowfocus --sync "$window"

xdotool type "$account"
xdotool key Tab
xdotool type "$password"
xdotool key Return
wait_for "the server list" grep -q "sees the server list" "$served"

choose_server() {
    xdotool key Return sleep 0.3
    grep -q "come to a game server" "$served"
}
wait_for "the game server" choose_server
wait_for "the character list" grep -q "sees the character list" "$served"

click() { xdotool mousemove --window "$window" "$1" "$2" sleep 0.2 click 1 sleep 0.3; }
# The left faction, the OK of whichever message is up, and the first character.
enter_world() {
    click 200 400
    click 490 417
    xdotool key Return sleep 0.3
    grep -q "has entered the world" "$served"
}
wait_for "the world" enter_world

xdotool sleep 2 keydown w sleep 2 keyup w
megabytes=$(awk '/^VmHWM/ { print int($2 / 1024) }' "/proc/$client/status")

# A launcher puts the log-in key there.
if grep -qa XPROCESS "/proc/$client/cmdline"; then
    echo "Everybody can read the command line." >&2
    exit 1
fi

kill "$client"
wait "$client"
grep -qa "s_pCustomizeMgr" "$game/Log.txt"
if grep -a -e "FAULT" -e "Load Fail" "$served" "$game/Log.txt"; then
    exit 1
fi
echo "$milliseconds ms to the log-in screen, $megabytes MB at most in the world, and a clean end."
