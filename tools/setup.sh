# Sourced by ./play and ./check: installs what is missing from Debian's packages, then builds a preset.

install_packages()
{
    installed=build/packages-installed.txt
    if cmp -s packages.txt "$installed"; then
        return
    fi
    missing=
    for package in $(cat packages.txt); do
        dpkg -s "$package" >/dev/null 2>&1 || missing="$missing $package"
    done
    if [ -n "$missing" ]; then
        as_root=
        [ "$(id -u)" = 0 ] || as_root=sudo
        if [ -n "$as_root" ] && ! command -v sudo >/dev/null; then
            echo "There is no sudo to install packages with. As root: apt-get install$missing" >&2
            exit 1
        fi
        echo "Installing from Debian's packages:$missing"
        $as_root apt-get update -qq
        $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
    fi
    mkdir -p build
    cp packages.txt "$installed"
}

# A second clone finds what the first one compiled.
export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1

# build PRESET [TARGET]: on a terminal it shows how far it is, elsewhere only what went wrong.
build()
{
    mkdir -p build
    # A folder that has moved since is prepared anew.
    if [ ! -f "build/$1/build.ninja" ] || ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$1/CMakeCache.txt"; then
        echo "Preparing the build in build/$1, which takes some minutes"
        cmake --fresh --preset "$1" >"build/$1.log" || { cat "build/$1.log"; exit 1; }
    fi
    if [ -t 1 ]; then
        cmake --build --preset "$1" ${2:+--target "$2"}
    else
        cmake --build --preset "$1" ${2:+--target "$2"} >"build/$1.log" || { tail -n 60 "build/$1.log"; exit 1; }
    fi
}
