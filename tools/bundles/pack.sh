#!/usr/bin/env bash
# pack.sh ASSETS CONTENT: packs every bundle from what lies in ASSETS/bundles/NAME and what other tools have put into
# CONTENT/bundles/NAME. One that did not change keeps its file, and so games keep what they have downloaded.
set -euo pipefail
assets=$1 content=$2
mkdir -p "$content"/{cache,streaming,server/bundles}
exec 9>"$content/cache/bundles.lock"
flock 9
for name in chests music soundfx voicecallouts fx store defaults dailyrewards; do
  packed=$content/server/bundles/$name
  if [ $name = defaults ]; then packed=$content/streaming/$name; fi   # shipped with the game
  mkdir -p "$content/bundles/$name"
  from=(-C "$content/bundles/$name" .)
  if [ -d "$assets/bundles/$name" ]; then from+=(-C "$assets/bundles/$name" .); fi
  new=$content/cache/$name.bundle
  tar --create --file "$new" --format=ustar --sort=name --owner=0 --group=0 --numeric-owner --mode=0644 --mtime=@0 "${from[@]}"
  if cmp --quiet "$new" "$packed"; then rm "$new"; else mv "$new" "$packed"; fi
done
