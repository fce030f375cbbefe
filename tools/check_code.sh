#!/bin/sh
# What the compiler lets pass and shouldn't.
set -e

# g++ 12 frees the wrong memory where a co_await stands in a condition, or beside a "? :" or a lambda: name the parts on
# lines of their own first.
if grep -rnE '\b(if|while|switch)\b.*\(.*\bco_await\b|\bco_await\b.*( \? .* : |\[[]=&a-z]|\($)' engine game tests; then
    echo "co_await in a condition: name its result first"
    exit 1
fi

python3 tools/check_includes.py
python3 tools/check_events.py
python3 tools/check_lessons.py
python3 tools/check_stories.py
python3 tools/check_texts.py

# To format what you wrote: git clang-format, or clang-format -i FILE. Later versions than Debian 12's want other lines.
if clang-format --version | grep -q 'version 14\.'; then
    find engine game tests benchmarks tools -name '*.h' -o -name '*.cpp' | xargs clang-format --dry-run -Werror
fi
