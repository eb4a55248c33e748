# Run by ./test WORD: a quick build, then the test classes and journeys whose files or folders bear the word. Says what ran.
name=$1
sources() { find "$1" \( -name bin -o -name obj \) -prune -o -ipath "tests/*$name*.cs" -print; }
journeys=$(find tests/journeys -iname "*$name*.journey")
rooms=$(sources tests | cut -d/ -f2 | sort -u)
if [ -z "$journeys$rooms" ]; then
    echo "No test and no journey has '$name' in its name." >&2
    exit 1
fi

set -f      # the stars below are for the test runner
for room in $rooms; do
    said=$(dotnet build "tests/$room" -c Release -v q --nologo -p:Quick=true 2>&1) || { echo "$said"; exit 1; }
    # A test class is named like its file.
    classes=$(sources "tests/$room" | sed 's|.*/\(.*\)\.cs|\1|')
    said=$(dotnet "$(find "tests/$room/bin/Release/net10.0" -maxdepth 1 -iname "$room.Tests.dll")" -noLogo -noColor \
        $(for class in $classes; do echo "-class *.$class"; done)) || { echo "$said"; exit 1; }
    echo "$room:" $classes "($(echo "$said" | grep -o 'Total: [0-9]*' | cut -d' ' -f2) tests passed)"
done
[ -z "$journeys" ] || ./play quick journey $journeys
