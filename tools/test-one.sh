# Run by ./test NAME: a quick build, then the test classes and journeys whose files or folders bear the word.
name=$1
sources() { find "$1" \( -name bin -o -name obj \) -prune -o -ipath "tests/*$name*.cs" -print; }
journeys=$(find tests/journeys -name "*$name*.journey")
rooms=$(sources tests | cut -d/ -f2 | sort -u)
if [ -z "$journeys$rooms" ]; then
    echo "No test and no journey has '$name' in its name." >&2
    exit 1
fi

set -f      # the stars below are for the test runner
for room in $rooms; do
    said=$(dotnet build "tests/$room" -c Release -v q --nologo -p:Quick=true 2>&1) || { echo "$said"; exit 1; }
    # A test class is named like its file.
    classes=$(sources "tests/$room" | sed 's|.*/\(.*\)\.cs|-class *\1|')
    dotnet "$(find "tests/$room/bin/Release/net10.0" -maxdepth 1 -iname "$room.Tests.dll")" -noLogo $classes || exit 1
done
[ -z "$journeys" ] || ./play quick journey $journeys
