#!/bin/sh
# Draws every picture of this folder again. Needs ImageMagick.
set -e
cd "$(dirname "$0")/../.."
rm -rf out/gallery.* out/store out/first-view
./play shot gallery size=1600x900
./play journey docs/pictures/store.journey --offscreen
./play journey docs/pictures/first-view.journey --offscreen
rm -f docs/pictures/*.jpg
for picture in out/gallery.*.png out/store/*.png out/first-view/*.png; do
    name=$(basename "$picture" .png | tr . -)
    case $name in gallery*) size=230KB ;; *) size=340KB ;; esac
    convert "$picture" -strip -define jpeg:extent=$size "docs/pictures/$name.jpg"
done
