#!/bin/sh
# run_tests.sh BUILD_FOLDER: runs all test programs side by side, and whatever else tries the game. It starts each
# benchmark for an instant, with one city and one size, and ends with a line that counts the tests.
. tools/setup.sh
export GTEST_BRIEF=1 GTEST_COLOR=no
folder=$1
results=$folder/test-results
rm -rf "$results"
mkdir -p "$results"
passed=0
failed=0

benchmarks=$folder/benchmarks/benchmarks
names=$("$benchmarks" --benchmark_list_tests --benchmark_filter='-city:[1-7]|Eight|width:1920|height:1080|adapts:1')
if [ $? != 0 ] || [ -z "$names" ]; then
    echo "--- The benchmarks can't be listed"
    failed=1
fi

# Each line has a name, the last words of a program that has done its work, and how it is started.
{
    tested=PASSED....[1-9] # and not "[  PASSED  ] 0 tests."
    # What takes longest begins first: the games of the automated player, in three parts, and the store.
    for part in 0 1 2; do
        echo "test_devtools_$part $tested env GTEST_TOTAL_SHARDS=3 GTEST_SHARD_INDEX=$part $folder/tests/test_devtools"
    done
    for name in store $(ls tests/*/*.cpp | cut -d / -f 2 | uniq | grep -vx -e devtools -e store); do
        echo "test_$name $tested $folder/tests/test_$name"
    done
    cat <<END
pace ^.all $folder/benchmarks/pace usual
killed_purchases once$ $folder/benchmarks/killed_purchases 20
damaged_texts faults$ $folder/benchmarks/damaged_texts 4000
random_presses goes.on$ $folder/benchmarks/random_presses 300
random_presses_late goes.on$ $folder/benchmarks/random_presses 300 1 tests/devtools/saves/last_evening.data
END
    for name in $names; do
        words="^$name[[:blank:]]*[0-9]" # else stands an error there
        echo "$(echo "$name" | tr / _) $words $benchmarks --benchmark_min_time=0.001 --benchmark_filter=^$name\$"
    done
} | xargs -P "$CMAKE_BUILD_PARALLEL_LEVEL" -L 1 sh -c '
    results=$0 name=$1 last_words=$2
    shift 2
    timeout 1200 "$@" >"$results/$name.log" 2>&1 # one that hangs fails
    code=$?
    [ $code != 124 ] || echo "It had not ended after twenty minutes" >>"$results/$name.log"
    if [ $code = 0 ] && ! grep -q "$last_words" "$results/$name.log"; then
        echo "It ended without its last words: $last_words" >>"$results/$name.log"
        code=1
    fi
    echo $code >"$results/$name.exit"' "$results" || failed=1 # not all were started

for log in "$results"/*.log; do
    name=$(basename "$log" .log)
    good=$(sed -n 's/^\[  PASSED  \] \([0-9]*\) tests*\.$/\1/p' "$log" | tail -n 1)
    bad=$(grep -c '^\[  FAILED  \] ' "$log")
    [ "$(cat "$results/$name.exit")" = 0 ] || [ "$bad" != 0 ] || bad=1 # it crashed
    if [ "$bad" != 0 ]; then
        echo "--- $name"
        cat "$log"
    fi
    passed=$((passed + ${good:-0}))
    failed=$((failed + bad))
done
echo "$passed passed, $failed failed"
[ "$failed" = 0 ]
