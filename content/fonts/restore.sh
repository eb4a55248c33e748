#!/bin/sh
# Fetches the game's fonts (Open Font License) from npm, once. Without them the game uses fonts of the machine.
cd "$(dirname "$0")" || exit 1
[ -f noto-emoji-licence.txt ] && exit 0
# An earlier version has left all but the emoji. Without a connection nobody waits for those.
patience=""
[ -f jua-licence.txt ] && patience="--fetch-retries=0 --fetch-timeout=5000"
fetch() { npm ci --no-audit --no-fund --silent "$@" 2>/dev/null; }
# What lies in npm's own store comes from there: npm would ask its registry for it, and wait.
if ! fetch --offline && ! fetch --fetch-retry-mintimeout=1000 $patience; then
    [ -f Jua_400Regular.ttf ] || echo "The game's own fonts are missing, and texts may not fit: they come by npm, which needs Node.js and a connection."
    exit 0
fi
for font in fredoka/600SemiBold nunito/800ExtraBold jua/400Regular noto-emoji/700Bold; do
    cp node_modules/@expo-google-fonts/$font/*.ttf .
    cp "node_modules/@expo-google-fonts/${font%/*}/LICENSE_FONT" "${font%/*}-licence.txt"
done
rm -rf node_modules
