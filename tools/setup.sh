# Sourced by ./play, ./check and run_tests.sh: what a build needs of this machine, and how a preset is built.

if [ "$(id -u)" = 0 ] && [ "${SUDO_USER:-root}" != root ] && [ "$(stat -c %u .)" != 0 ]; then
    echo "Start this without sudo. It asks for it itself where it's needed, and $SUDO_USER can't change what root builds." >&2
    exit 1
fi
unusable='][;"\#$*?|<>' # to CMake, and to ccache
if printf %s "$PWD" | grep -q "[$unusable]"; then
    printf '%s\n' "Rename the folder $PWD: nothing can be built where a name has one of $unusable" >&2
    exit 1
fi
if ! mkdir -p build || [ -n "$(find build -maxdepth 2 ! -type l ! -writable -print -quit)" ]; then
    echo "$PWD/build isn't yours to write to. Whoever may do so can type, as root:" >&2
    echo "    mkdir -p \"$PWD/build\" && chown -R $(id -un) \"$PWD/build\"" >&2
    exit 1
fi

# What other projects have set would change this build.
export CXX=/usr/bin/g++ PKG_CONFIG=/usr/bin/pkg-config
unset CXXFLAGS LDFLAGS CPATH CPLUS_INCLUDE_PATH LIBRARY_PATH PKG_CONFIG_PATH PKG_CONFIG_LIBDIR

# A compiler, or a program of tests, takes up to 2 GB: no more run at once than cores and memory allow.
if [ -z "$CMAKE_BUILD_PARALLEL_LEVEL" ]; then
    CMAKE_BUILD_PARALLEL_LEVEL=$({
        nproc
        {
            awk '/^MemAvailable/ { print $2 * 1024 }' /proc/meminfo
            # What a container may take, of either kind: "max", or a number beyond all machines, where nothing limits it.
            cat /sys/fs/cgroup/memory.max /sys/fs/cgroup/memory/memory.limit_in_bytes 2>/dev/null
        } | awk '/^[0-9]/ { printf "%d\n", $1 / 2e9 }'
    } | sort -n | awk 'NR == 1 { print ($1 > 1 ? $1 : 1) }')
    export CMAKE_BUILD_PARALLEL_LEVEL
fi

install_packages() # those that packages.txt names, and others
{
    wanted="$(cat packages.txt) $*"
    missing=$({
        printf '%s\n' $wanted
        dpkg-query -W -f '${Package} ${db:Status-Status}\n' $wanted 2>/dev/null | sed -n 's/ installed$//p'
    } | sort | uniq -u)
    [ -n "$missing" ] || return 0
    echo "Installing from Debian's packages:" $missing
    as_root=
    [ "$(id -u)" = 0 ] || as_root=sudo
    # A source of packages that has gone doesn't matter, as long as the others have them.
    if ! $as_root sh -c '
        apt_get() # waits while another program has the lock
        {
            until errors=$(LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qq "$@" 2>&1 >/dev/null); do
                echo "$errors" | grep -q "Could not get lock" || { echo "$errors" >&2; return 1; }
                [ -n "$waits" ] || echo "Waiting for another program that installs packages: Debian may be updating itself"
                waits=1
                sleep 2
            done
        }
        apt_get update
        apt_get install -y --no-install-recommends "$@"' sh $missing; then
        echo "They are not installed. Whoever may do so can type, as root:" >&2
        echo "    apt-get install --no-install-recommends" $missing >&2
        exit 1
    fi
}

# A second clone finds what the first one compiled, unless there is a space in that one's path: ccache stores dependencies
# with the path as it is then, and the second clone would watch the first one's files instead of its own. Earlier builds have
# stored such ones; in a namespace of their own, these builds don't find them.
unset CCACHE_NOHASHDIR
export CCACHE_BASEDIR= CCACHE_NAMESPACE=dunmarrow-2
case $PWD in
    *[[:space:]]*) ;;
    *) export CCACHE_BASEDIR="$PWD" CCACHE_NOHASHDIR=1 ;;
esac

# build PRESET [TARGET]: on a terminal it shows how far it is, elsewhere only what went wrong. One builds at a time, unless
# the drive knows no locks.
build()
{
    {
        flock -n 9 2>/dev/null || [ $? != 1 ] || { echo "Waiting for another build in $PWD"; flock 9; }
        build_now "$@" 9>&- # what it may leave running doesn't keep the lock
    } 9>build/lock
}

build_now()
{
    # Files from the future, which archives can unpack, would count as changed each time. Where the last build lies there, too,
    # the clock was set back since, and changes look older than it: all is built anew. The drive's own clock tells.
    echo >build/lock
    find . -newer build/lock -exec touch -c -r build/lock {} + -name .ninja_log -delete 2>/dev/null || true

    # A folder that has moved since, whose presets have changed, or that somebody has emptied, is prepared anew. So is one
    # with dependencies from another cache.
    prepared="$PWD $CCACHE_NAMESPACE $(cat CMakePresets.json)"
    if ! [ -f "build/$1/CMakeCache.txt" ] || [ "$(cat "build/$1/prepared.txt" 2>/dev/null)" != "$prepared" ]; then
        echo "Preparing the build in build/$1, which takes some minutes"
        rm -f "build/$1/prepared.txt" "build/$1/.ninja_deps"
        cmake --fresh --preset "$1" >"build/$1.log" || { cat "build/$1.log"; exit 1; }
        echo "$prepared" >"build/$1/prepared.txt"
    fi
    if [ -t 1 ]; then
        cmake --build --preset "$1" ${2:+--target "$2"}
    else
        cmake --build --preset "$1" ${2:+--target "$2"} >"build/$1.log" || { tail -n 60 "build/$1.log"; exit 1; }
    fi
}
