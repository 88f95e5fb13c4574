# Sourced by ./test: what was packed plays elsewhere. Nothing is compiled ahead or compressed here, so that it takes seconds.

# In a folder whose name isn't plain, as somebody who has no .NET and can't write there.
plays_elsewhere() {
    local system=$1 starter=$game_name away code
    local -a through=() somebody=()
    [ "$system" != win-x64 ] || starter=$game_name.exe through=(sh -c 'wine "$@"; code=$?; wineserver -k; exit $code' wine)
    pack_for "$system" -p:PublishReadyToRun=false || return
    away=$(mktemp -d)
    mkdir "$away/für alle" "$away/home" "$away/no dotnet"
    mv "$here/artifacts/pack/$system/$game_name" "$away/für alle/"
    cp "$here/demos/packed.demo" "$away/home/"
    # What was checked before it was packed isn't checked again: nobody sees a mistake in a file that is as large and as old as before, and not played.
    local foe="$away/für alle/$game_name/program/content/enemies/skeleton.xml"
    touch -r "$foe" "$away/time" && sed -i '1s/</(/' "$foe" && touch -r "$away/time" "$foe" || return
    # Wine 8 needs this, players don't.
    [ "$system" != win-x64 ] || sed -i 's/"configProperties": {/&"Switch.System.Reflection.ForceInterpretedInvoke": true,/' "$away/für alle/$game_name/program/Desktop.runtimeconfig.json"
    chmod -R a-w,a+rX "$away/für alle" "$away"
    chmod u+w "$away/home"
    if [ "$(id -u)" = 0 ]; then
        chown -R 65534:65534 "$away/home"
        somebody=(setpriv --reuid=65534 --regid=65534 --clear-groups)
    fi
    (cd "$away/home" && xvfb-run -a -s "-screen 0 1280x1920x24 -ac" timeout --foreground 300 "${somebody[@]}" env -u XAUTHORITY -u XDG_DATA_HOME LC_ALL=C.UTF-8 HOME="$away/home" DOTNET_ROOT="$away/no dotnet" WINEDEBUG=-all \
        "${through[@]}" "$away/für alle/$game_name/$starter" --screen playground-mail --demo packed.demo --seed 1 --locale ko) >"$away/home/log" 2>&1
    code=$?
    [ "$code" = 0 ] || grep -av '^ALSA' "$away/home/log"
    chmod -R u+w "$away"
    rm -rf "$away"
    return "$code"
}

# Where it can't be played: are program and libraries there, and for the right processor?
is_whole() {
    local system=$1 top="$here/artifacts/pack/$1/$game_name" file wrong=0
    pack_for "$system" -p:PublishReadyToRun=false || return
    case $system in
        osx-*) set -- "$top/$game_name.app/Contents/MacOS/$game_name" "$top/$game_name.app/Contents/MacOS"/program/lib{SDL3,SkiaSharp,e_sqlite3,coreclr}.dylib ;;
        *) set -- "$top/$game_name" "$top"/program/lib{SDL3,SkiaSharp,e_sqlite3,coreclr,icuuc}.so* ;;
    esac
    for file in "$@"; do
        is_for "$system" "$file" || { echo "Not for $system: ${file#"$here/artifacts/pack/"}"; wrong=1; }
    done
    rm -rf "$here/artifacts/pack/$system"
    return "$wrong"
}

# By the first bytes of the file. Some libraries of a Mac serve both of its processors.
is_for() {
    case "$1 $(od -An -v -tx1 -N20 "$2" 2>/dev/null | tr -d ' \n')" in
        osx-arm64\ cffaedfe0c000001* | osx-x64\ cffaedfe07000001* | osx-*\ cafebabe*) ;;
        linux-x64\ 7f454c46*3e00 | linux-arm64\ 7f454c46*b700) ;;
        *) return 1 ;;
    esac
}
