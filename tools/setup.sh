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
        echo "Installing from Debian's packages:$missing"
        as_root=
        [ "$(id -u)" = 0 ] || as_root=sudo
        $as_root apt-get update -qq
        $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
    fi
    mkdir -p build
    cp packages.txt "$installed"
}

# build PRESET: prints nothing but what went wrong.
build()
{
    if [ ! -f "build/$1/build.ninja" ]; then
        echo "Preparing the build in build/$1"
        cmake --preset "$1" >"build/$1.log" || { cat "build/$1.log"; exit 1; }
    fi
    cmake --build --preset "$1" >"build/$1.log" || { tail -n 60 "build/$1.log"; exit 1; }
}
