# What ./run, ./test and the tools share: the packages the game needs, and how it is built. Sourced in the repository's root.

# What Debian 12 calls clang is too old; later ones' own will do.
clang=
! grep -qs bookworm /etc/os-release || clang=-19

packages=(
    clang$clang libclang-rt$clang-dev lld$clang llvm$clang cmake ninja-build pkg-config ccache
    libsdl2-dev libepoxy-dev libgl1-mesa-dri libegl1 libgles2
    libfreetype-dev libharfbuzz-dev libfribidi-dev
    libvorbis-dev libpugixml-dev libglm-dev libpng-dev libjpeg-dev zlib1g-dev libssl-dev libcurl4-openssl-dev
    librsvg2-bin
    libgtest-dev clang-format$clang
    libbullet-dev # what our collision queries are measured against
)

say() { printf '%s\n' "$*" >&2; }

need_display() {
    [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}${SDL_VIDEODRIVER:-}" ] || return 0
    say "There is no display to play on: call ./run from a desktop. (./test pictures DIR draws the game without one.)"
    return 1
}

# Reads what apt-get and ninja write, tells each tenth of their way, and hands on the rest.
tell_progress() {
    local line step= tenth=0 began=$SECONDS
    while IFS= read -r line; do
        if ! [[ $line =~ ^(dlstatus|pmstatus|Building):[^:]*:\ *([0-9]+) ]]; then
            printf '%s\n' "$line"
            continue
        fi
        [ "$step" = "${BASH_REMATCH[1]}" ] || tenth=0
        step=${BASH_REMATCH[1]}
        [ $((BASH_REMATCH[2] / 10)) -gt $tenth ] || continue
        tenth=$((BASH_REMATCH[2] / 10))
        [ $((SECONDS - began)) -ge 5 ] || continue # what is done at once needs no news
        case $step in
        dlstatus) say "Downloading: ${tenth}0%" ;;
        pmstatus) say "Installing: ${tenth}0%" ;;
        *) say "Building: ${tenth}0%" ;;
        esac
    done
}

install_missing_packages() {
    command -v dpkg-query >/dev/null || return 0 # not a Debian: the build names what it misses
    local present missing log=build/packages.log as_root=()
    present=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null | sed -n 's/^installed //p' || true)
    missing=$(printf '%s\n' "${packages[@]}" | grep -vxF "$present" || true)
    [ -n "$missing" ] || return 0
    say "These packages are missing, and are installed first:" $missing
    if [ "$(id -u)" != 0 ]; then
        as_root=(sudo)
        { command -v sudo >/dev/null && sudo true; } || { say "Only root or somebody with sudo can install them."; return 1; }
    fi
    as_root+=(env LC_ALL=C DEBIAN_FRONTEND=noninteractive)
    mkdir -p build
    "${as_root[@]}" apt-get -qq update >$log 2>&1 || true # old lists may do
    "${as_root[@]}" apt-get -qq --no-install-recommends -o DPkg::Lock::Timeout=600 -o APT::Status-Fd=1 \
        install $missing 2>>$log | tell_progress >>$log && return 0
    if grep -qiE 'resolv|connect' $log; then
        say "They can't be downloaded: this machine reaches no package server. Is there a network?"
    else
        say "They can't be installed:"
        grep '^E:' $log >&2 || tail -n 20 $log >&2
    fi
    return 1
}

# build PRESET TARGET: tells how far it is when it takes long, what the compiler says, and else nothing
build() {
    mkdir -p build
    (
        flock -n 9 || { say "Another build is at work in build/$1: this one waits for it."; flock 9; }
        build_alone "$@"
    ) 9>"build/$1.lock"
}

build_alone() {
    local folder=build/$1 home
    home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    [ "$home" -ef . ] || rm -rf "$folder" # in a copy of the repository it would still build the first one
    if [ ! "$folder/build.ninja" -nt CMakePresets.json ]; then
        [ -d "$folder" ] || say "Building in $folder: the first time takes some minutes."
        mkdir -p "$folder"
        cmake --preset "$1" >"$folder/configure.log" 2>&1 || { cat "$folder/configure.log"; return 1; }
    fi
    if [ -t 1 ]; then
        ninja -C "$folder" "$2"
    else
        NINJA_STATUS='Building::%p:' ninja -C "$folder" "$2" 2>&1 \
            | sed -u '/^ninja: \(no work\|Entering\)/d; /^-- /d; /^\[[0-9]*\/[0-9]*\] Re-run/d' | tell_progress
    fi
}
