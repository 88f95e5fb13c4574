# Sourced by ./play and ./test: the game as one hands it to somebody who has neither .NET nor this checkout.

# As .NET calls a system, what beside the program comes with it, and its archive.
systems="win-x64 osx-arm64 osx-x64 linux-x64 linux-arm64"
extras_for() { case $1 in win-*) echo windows ;; osx-*) echo mac ;; *) echo linux ;; esac; }
archive_for() {
    case $1 in
        win-x64) echo "$game_name for Windows.zip" ;;
        osx-arm64) echo "$game_name for Mac.zip" ;;
        osx-x64) echo "$game_name for Mac with Intel chip.zip" ;;
        linux-x64) echo "$game_name for Linux.tar.gz" ;;
        linux-arm64) echo "$game_name for Linux on ARM.tar.gz" ;;
    esac
}

name_in() { sed -nE 's/.*"game\.name".*"'"$1"'": "([^"]+)".*/\1/p' "$here/content/texts/title.json"; }
game_name=$(name_in en)

# Makes artifacts/pack/SYSTEM/NAME; more options go to the build. The game must be built, which also bakes; here only the program itself is built once more, into folders of its own.
pack_for() {
    local system=$1 top="$here/artifacts/pack/$1/$game_name" file id
    shift
    rm -rf "$top"
    shares=yes build_alone publish "$here/src/Desktop" -c Release -v quiet -m:1 --no-dependencies -p:BuildProjectReferences=false \
        -p:RunAnalyzers=false -p:PackFor="$system" "$@" || return
    # As the game itself does it for its window.
    id=$(tr "A-Z " "a-z-" <<<"$game_name")
    for file in "$here/tools/pack/$(extras_for "$system")"/*; do
        sed "s/GAME_NAME/$game_name/g; s/GAME_ID/$id/g; s/GAME_KOREAN_NAME/$(name_in ko)/g" "$file" >"$top/${file##*/}" || return
    done
    if [ -e "$top/Info.plist" ]; then
        mv "$top/Info.plist" "$top/$game_name.app/Contents/" || return
        mkdir "$top/$game_name.app/Contents/Resources" && cp "$here/artifacts/baked/icon.icns" "$top/$game_name.app/Contents/Resources/" || return
    fi
    # Some packages let nobody but their owner read them.
    chmod -R u=rwX,go=rX "$top"
}

pack_all() {
    local folder system archive
    folder=$(mkdir -p "$1" && cd "$1" && pwd) || return
    for system in $systems; do
        pack_for "$system" || return
        archive="$folder/$(archive_for "$system")"
        rm -f "$archive"
        case $archive in
            *.zip) (cd "$here/artifacts/pack/$system" && zip -qr "$archive" "$game_name") ;;
            *) tar -czf "$archive" -C "$here/artifacts/pack/$system" "$game_name" ;;
        esac || return
        rm -rf "$here/artifacts/pack/$system"
        du -h "$archive"
    done
}
