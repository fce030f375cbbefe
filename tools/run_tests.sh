#!/bin/sh
# run_tests.sh BUILD_FOLDER: runs all test programs side by side, and whatever else tries the game. It starts each
# benchmark for an instant, with one city and one size, and ends with a line that counts the tests.
. tools/setup.sh
folder=$1
results=$folder/test-results
rm -rf "$results"
mkdir -p "$results"

benchmarks=$folder/benchmarks/benchmarks
{
    # What takes longest begins first: the games of the automated player, in three parts, and the store.
    for part in 0 1 2; do
        echo "test_devtools_$part env GTEST_TOTAL_SHARDS=3 GTEST_SHARD_INDEX=$part $folder/tests/test_devtools --gtest_brief=1"
    done
    for name in store $(ls tests/*/*.cpp | cut -d / -f 2 | uniq | grep -vx -e devtools -e store); do
        echo "test_$name $folder/tests/test_$name --gtest_brief=1"
    done
    cat <<END
pace $folder/benchmarks/pace usual
killed_purchases $folder/benchmarks/killed_purchases 20
damaged_texts $folder/benchmarks/damaged_texts 4000
random_presses $folder/benchmarks/random_presses 300
random_presses_late $folder/benchmarks/random_presses 300 1 tests/devtools/saves/last_evening.data
END
    "$benchmarks" --benchmark_list_tests --benchmark_filter='-city:[1-7]|Eight|width:1920|height:1080|adapts:1' |
        while read -r name; do
            echo "$(echo "$name" | tr / _) $benchmarks --benchmark_min_time=0.001 --benchmark_filter=^$name\$"
        done
} | xargs -P "$CMAKE_BUILD_PARALLEL_LEVEL" -L 1 sh -c '
    results=$0 name=$1
    shift
    timeout 1200 "$@" >"$results/$name.log" 2>&1 # one that hangs fails
    code=$?
    [ $code != 124 ] || echo "It had not ended after twenty minutes" >>"$results/$name.log"
    echo $code >"$results/$name.exit"' "$results"

passed=0
failed=0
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
