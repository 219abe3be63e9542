#!/bin/sh
# Puts the game into this user's menu of programs; with --remove, takes it out again. What was played stays.
set -eu
here=$(dirname "$(readlink -f "$0")")
home=$HOME/.local/lib/varnolo
data=${XDG_DATA_HOME:-$HOME/.local/share}
entry=$data/applications/varnolo.desktop
icon=$data/icons/hicolor/256x256/apps/varnolo.png

if [ "${1:-}" = --remove ]; then
    rm -rf "$home" "$entry" "$icon"
    exit
fi
if [ "$here" != "$home" ]; then
    rm -rf "$home"
    mkdir -p "$home"
    cp -R "$here/." "$home"
fi
mkdir -p "$(dirname "$entry")" "$(dirname "$icon")"
cp "$home/varnolo.png" "$icon"
sed "s|^Exec=.*|Exec=\"$home/varnolo\"|" "$home/varnolo.desktop" > "$entry"
echo "Varnolo is in your menu. To remove it: $home/install.sh --remove"
