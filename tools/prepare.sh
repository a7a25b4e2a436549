# What ./play, ./check and .ci/run share; they read it with "."
set -e -o pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

RunAsRoot()
{
	if [ "$(id -u)" = 0 ]; then "$@"
	elif command -v sudo > /dev/null; then sudo "$@"
	else su -c "$(printf '%q ' "$@")"
	fi
}

InstallMissing()
{
	local wanted missing
	wanted=$(sed 's/#.*//' tools/packages | xargs)
	if ! command -v apt-get > /dev/null; then
		echo "This is no Debian. If the build fails, install what these packages hold: $wanted"
		return
	fi
	missing=$(comm -23 <(tr ' ' '\n' <<< "$wanted" | sort) <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2> /dev/null | sed -n 's/^installed //p' | sort) | xargs)
	[ -n "$missing" ] || return 0
	echo "These Debian packages are missing and will be installed now: $missing"
	[ "$(id -u)" = 0 ] || echo "That needs the administrator's rights."
	RunAsRoot sh -c "apt-get update -q && DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends $missing" && return
	echo "They could not be installed. Let an administrator do it, on Debian 12 or later: apt-get install --no-install-recommends $missing"
	return 1
}

Build()						# TARGET...
{
	[ -f build/build.ninja ] || cmake --log-level=NOTICE -G Ninja -S . -B build -D CMAKE_CXX_COMPILER=clang++-19
	NINJA_STATUS="%p " ninja -C build "$@"
}

MakeContent()				# Models, pictures and sounds from their recipes
{
	build/kit
}

RunTests()					# PROGRAM [OPTION...]: in as many parts as there are processors, each with a display of its own
{
	local program=$1 parts part broken=0 jobs=()
	shift
	parts=$(nproc)
	for ((part = 0; part < parts; ++part)); do
		GTEST_TOTAL_SHARDS=$parts GTEST_SHARD_INDEX=$part xvfb-run -n $((100 + 10 * part)) -a -s "-noreset -screen 0 1280x720x24" \
			"$program" --gtest_brief=1 "$@" > "$program-$part.log" 2>&1 &
		jobs+=($!)
	done
	for ((part = 0; part < parts; ++part)); do
		wait "${jobs[part]}" || { ((++broken)); cat "$program-$part.log"; }
	done
	for ((part = 0; part < parts; ++part)); do cat "$program-$part.log"; done |
		awk -v broken=$broken '/^\[  PASSED  \]/ { passed += $4 } /^\[  FAILED  \]/ { ++failed } END { print passed + 0 " passed, " (failed? failed : broken) " failed" }'
	[ $broken = 0 ]
}

BuildSanitized()			# TARGET...: with the address and undefined-behaviour sanitizers
{
	[ -f build-sanitized/build.ninja ] || cmake --log-level=NOTICE -G Ninja -S . -B build-sanitized -D CMAKE_CXX_COMPILER=clang++-19 -D SANITIZE=ON
	NINJA_STATUS="%p " ninja -C build-sanitized "$@"
	export LSAN_OPTIONS="suppressions='$PWD/tools/leaks.txt':print_suppressions=0" UBSAN_OPTIONS=print_stacktrace=1
	export ASAN_SYMBOLIZER_PATH=$(command -v llvm-symbolizer-19)
}

CheckSanitized()			# All tests again, but for those that judge the content, kill the game, or play levels through without disturbing the player
{
	local content='*/AllLevels.*:*/AllArenas.*:*/SolidityTest.*:*/WaysOutTest.*:*/ZonesTest.*:*/MotionTest.*:*/CastTest.*:*/WeaponMotionTest.*:KilledInPlayTest.*'
	local levels='Awakening*:ZeroLabs*:DiveduZered*:Exodus*:Daily0*:WalkthroughsTest.*:CampaignTest.*:*/AchievementsTest.*'
	BuildSanitized tests
	RunTests build-sanitized/tests --gtest_filter="-$content:$levels" "$@"
}

WithVirtualDisplay()		# COMMAND...
{
	xvfb-run -a -s "-noreset -screen 0 1280x720x24" "$@"
}

Walk()						# A scripted walk through corridor and laboratory; its pictures go to out/walk
{
	rm -rf out/walk
	mkdir -p out/walk
	WithVirtualDisplay build/rehearse --pictures out/walk Laboratory Laboratory
}
