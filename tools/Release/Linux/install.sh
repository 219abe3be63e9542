#!/bin/sh
# Adds the game and its server to this user's application menu. With --remove, uninstalls them but keeps the player's progress.
set -eu
if [ "$(id -u)" = 0 ] && [ -n "${SUDO_USER:-}" ]; then
    echo "Please run this without sudo. Otherwise, Varnolo would be in the administrator's menu instead of yours." >&2
    exit 1
fi
source=$(dirname "$(readlink -f "$0")")
target=$HOME/.local/lib/varnolo
data=${XDG_DATA_HOME:-$HOME/.local/share}
menu=$data/applications
icon=$data/icons/hicolor/256x256/apps/varnolo.png

if [ "${1:-}" = --remove ]; then
    rm -rf "$target" "$menu/varnolo.desktop" "$menu/varnolo-server.desktop" "$icon"
    exit
fi
if [ "$source" != "$target" ]; then
    rm -rf "$target"
    mkdir -p "$target"
    cp -R "$source/." "$target"
fi
mkdir -p "$menu" "$(dirname "$icon")"
cp "$target/varnolo.png" "$icon"
for program in varnolo varnolo-server; do
    sed "s|^Exec=.*|Exec=\"$target/$program\"|" "$target/$program.desktop" > "$menu/$program.desktop"
done
echo "Varnolo is in your menu. To remove it: $target/install.sh --remove"
