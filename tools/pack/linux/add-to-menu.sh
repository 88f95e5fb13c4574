#!/bin/sh
# Puts the game into your menu. Once more after its folder has moved.
set -e
here=$(cd "$(dirname "$0")" && pwd)
menu="${XDG_DATA_HOME:-$HOME/.local/share}/applications"
mkdir -p "$menu"
cat >"$menu/GAME_ID.desktop" <<END
[Desktop Entry]
Type=Application
Name=GAME_NAME
Name[ko]=GAME_KOREAN_NAME
Exec="$here/GAME_NAME"
Icon=$here/program/baked/icon.png
Categories=Game;
StartupWMClass=GAME_ID
END
echo "GAME_NAME is in your menu now."
