# Read by ./play and ./test: makes sure that a fresh machine has what the game needs, or says what to install.

if ! command -v dotnet >/dev/null 2>&1; then
    echo "Sunmere needs the .NET 10 SDK: install it from https://dotnet.microsoft.com/download and start this again." >&2
    exit 1
fi
export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1

# Drawing needs OpenGL with a software renderer behind it.
if [ "$(uname)" = Linux ] && ! { ldconfig -p 2>/dev/null || /sbin/ldconfig -p; } | grep -q 'libEGL_mesa\|libEGL_nvidia'; then
    packages="libegl1 libegl-mesa0 libgl1 libgl1-mesa-dri"
    as_root=""
    [ "$(id -u)" = 0 ] || as_root="sudo -n"
    if command -v apt-get >/dev/null 2>&1 && { [ -z "$as_root" ] || $as_root true 2>/dev/null; }; then
        echo "Installing the graphics libraries: $packages"
        { $as_root apt-get update -qq && $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq $packages; } >/dev/null 2>&1
    fi
    { ldconfig -p 2>/dev/null || /sbin/ldconfig -p; } | grep -q 'libEGL_mesa\|libEGL_nvidia' ||
        echo "Nothing can be drawn yet: install OpenGL with EGL (on Debian: sudo apt-get install $packages)." >&2
fi

# The game's own fonts come as packages; without them it writes with those of the system.
[ ! -f content/fonts/restore.sh ] || sh content/fonts/restore.sh
