# Sourced by ./play and ./test: a machine with nothing but .NET gets what the game needs from the system.

needed="ca-certificates libstdc++6 libgl1 libegl1 libgl1-mesa-dri libxcursor1 libxi6 libxrandr2 xvfb xauth"

if ! command -v dotnet >/dev/null; then
    # Ubuntu has it among its packages.
    apt-cache show dotnet-sdk-10.0 >/dev/null 2>&1 || {
        echo "The .NET 10 SDK is missing. It is free, for all systems: https://dotnet.microsoft.com/download/dotnet/10.0"
        exit 1
    }
    needed="$needed dotnet-sdk-10.0"
fi

install_missing() {
    command -v dpkg-query >/dev/null || return 0
    # Debian 13 and its relatives renamed two of them.
    local missing="" package
    for package in $needed; do is_installed "$package" || missing="$missing $package"; done
    is_installed 'libicu[0-9]*' || missing="$missing $(first_known libicu72 libicu76 libicu74 libicu70)"
    is_installed 'libasound2*' || missing="$missing $(first_known libasound2 libasound2t64)"
    [ -n "$missing" ] || return 0

    echo "Installing what the game needs from the system:$missing"
    local as_root=""
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || { echo "Please install these packages, then try again."; exit 1; }
        as_root=sudo
    fi
    # Libraries come meanwhile, and the build waits for them. What can't come yet it gets itself.
    build_alone restore "$here/Game.slnx" >/dev/null 2>&1 &
    $as_root apt-get update -qq || true
    # shellcheck disable=SC2086
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# For tests alone, which can do without. Whatever keeps it away is said in a few minutes at most, and stops nobody.
install_for_tests() {
    local apt="apt-get -qq -o DPkg::Lock::Timeout=60 --no-install-recommends"
    command -v apt-get >/dev/null || return 1
    echo "Installing $1 for the tests"
    as_root timeout 60 $apt update
    # Only what takes long is cut off: a package that was half unpacked would need a repair.
    as_root timeout 180 $apt install -y --download-only "$1" >/dev/null || return 1
    as_root env DEBIAN_FRONTEND=noninteractive $apt install -y --no-download "$1" >/dev/null
} </dev/null

# They start one of their own.
install_postgres() {
    local none=/etc/postgresql-common/createcluster.d/none.conf
    # Otherwise it would start a database of its own, and with each start of the machine.
    as_root mkdir -p "${none%/*}" && echo "create_main_cluster = false" | as_root tee $none >/dev/null || return
    install_for_tests postgresql
    as_root rm $none
}
has_postgres() { command -v initdb >/dev/null || is_installed 'postgresql-[0-9]*'; }
# It runs programs for its own kind of processor alone.
could_have_wine() { [ "$(uname -m)" = x86_64 ]; }
has_wine() { could_have_wine && command -v wine >/dev/null; }

# Asks nobody for a password.
as_root() { if [ "$(id -u)" = 0 ]; then "$@"; else command -v sudo >/dev/null && sudo -n "$@"; fi; }

# dotnet, but one at a time in this checkout: two builds would write the same files. Those that only read them share it.
# What it leaves running doesn't keep the lock.
build_alone() {
    command -v flock >/dev/null || { dotnet "$@"; return; }
    mkdir -p "$here/artifacts"
    flock -o ${shares:+-s} "$here/artifacts/building" dotnet "$@"
}

is_installed() { dpkg-query -W -f='${Status}\n' "$1" 2>/dev/null | grep -q '^install ok installed'; }

first_known() {
    local package
    apt-cache show "$1" >/dev/null 2>&1 || ${as_root:-} apt-get update -qq >/dev/null 2>&1 || true
    for package in "$@"; do apt-cache show "$package" >/dev/null 2>&1 && { echo "$package"; return; }; done
    echo "$1"
}

export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1
