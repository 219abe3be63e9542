#!/bin/sh
# Adds the game and its server to this user's application menu. With --remove, uninstalls them but keeps the player's progress.
set -eu
here=$(dirname "$(readlink -f "$0")")
home=$HOME/.local/lib/varnolo
data=${XDG_DATA_HOME:-$HOME/.local/share}
entries=$data/applications
icon=$data/icons/hicolor/256x256/apps/varnolo.png

if [ "${1:-}" = --remove ]; then
    rm -rf "$home" "$entries/varnolo.desktop" "$entries/varnolo-server.desktop" "$icon"
    exit
fi
if [ "$here" != "$home" ]; then
    rm -rf "$home"
    mkdir -p "$home"
    cp -R "$here/." "$home"
fi
mkdir -p "$entries" "$(dirname "$icon")"
cp "$home/varnolo.png" "$icon"
for program in varnolo varnolo-server; do
    sed "s|^Exec=.*|Exec=\"$home/$program\"|" "$home/$program.desktop" > "$entries/$program.desktop"
done
echo "Varnolo is in your menu. To remove it: $home/install.sh --remove"
