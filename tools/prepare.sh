# Read by ./play and ./test: makes sure that a fresh machine has what the game needs, or says what to install.

if ! dotnet --list-sdks 2>/dev/null | grep -q '^10\.'; then
    echo "Sunmere needs the .NET 10 SDK; another version will not do. Install it from https://dotnet.microsoft.com/download/dotnet/10.0 and start this again." >&2
    exit 1
fi
export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1
# Some PC makers and Visual Studio's prompt set it, and the solution has no platform of that name.
unset Platform PLATFORM

# need TEST WHAT PACKAGES: installs Debian's packages unless the test holds, where that is allowed.
need() {
    $1 && return
    as_root=""
    [ "$(id -u)" = 0 ] || as_root="sudo -n"
    if command -v apt-get >/dev/null 2>&1 && $as_root true 2>/dev/null; then
        echo "Installing $2: $3"
        { $as_root apt-get update -qq && $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq $3; } >/dev/null 2>&1
    fi
    $1 || echo "Sunmere needs $2 (on Debian: sudo apt-get install $3)." >&2
}
has_library() { { ldconfig -p 2>/dev/null || /sbin/ldconfig -p; } | grep -q "$1"; }
can_draw() { has_library 'libEGL_mesa\|libEGL_nvidia'; }
can_open_windows() { [ -z "$DISPLAY" ] || has_library libXext; }
can_write() { [ -f content/fonts/Jua_400Regular.ttf ] || [ -f /usr/share/fonts/truetype/nanum/NanumSquareRoundB.ttf ]; }

sh content/fonts/restore.sh
if [ "$(uname)" = Linux ]; then
    need can_draw "OpenGL with EGL" "libegl1 libegl-mesa0 libgl1 libgl1-mesa-dri"
    need can_open_windows "the X11 libraries" "libx11-6 libxext6 libxcursor1 libxi6 libxrandr2"
    need can_write "a font with Latin and Korean letters" "fonts-nanum"
fi
[ -f src/sunmere/bin/Release/net10.0/sunmere.dll ] || echo "Building the game, which takes a minute or two the first time." >&2
