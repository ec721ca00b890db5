#!/usr/bin/env bash
# Runs a command on a display of its own, which nobody sees.
exec env -u WAYLAND_DISPLAY xvfb-run --auto-servernum --server-args="-screen 0 1280x1024x24" "$@"
