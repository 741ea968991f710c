# What ./run, ./test and the tools share: the packages the game needs, and how it is built. Sourced in the repository's root.

packages=(
    clang-19 libclang-rt-19-dev lld-19 llvm-19 cmake ninja-build pkg-config ccache
    libsdl2-dev libepoxy-dev libgl1-mesa-dri libegl1 libgles2
    libfreetype-dev libharfbuzz-dev libfribidi-dev
    libvorbis-dev libpugixml-dev libglm-dev libpng-dev libjpeg-dev zlib1g-dev libssl-dev libcurl4-openssl-dev
    librsvg2-bin
    libgtest-dev clang-format-19
    libbullet-dev # what our collision queries are measured against
)

install_missing_packages() {
    command -v dpkg-query >/dev/null || return 0 # not a Debian: the build names what it misses
    local present missing as_root=()
    present=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null | sed -n 's/^installed //p' || true)
    missing=$(printf '%s\n' "${packages[@]}" | grep -vxF "$present" || true)
    [ -n "$missing" ] || return 0
    echo "Installing" $missing >&2
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get -qq update || echo "The package lists are not up to date." >&2
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get -qq --no-install-recommends -o DPkg::Lock::Timeout=600 install $missing >/dev/null
}

# build PRESET TARGET: prints what the compiler says, and nothing when all is well
build() {
    local folder=build/$1 home
    home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    [ "$home" -ef . ] || rm -rf "$folder" # in a copy of the repository it would still build the first one
    if [ ! "$folder/build.ninja" -nt CMakePresets.json ]; then
        mkdir -p "$folder"
        cmake --preset "$1" >"$folder/configure.log" 2>&1 || { cat "$folder/configure.log"; return 1; }
    fi
    if [ -t 1 ]; then
        ninja -C "$folder" "$2"
    else
        ninja --quiet -C "$folder" "$2" 2>&1 | sed '/^ninja: no work/d; /^-- /d'
    fi
}
