# Sourced by ./play, ./test and .ci/run, which install what is missing and build with its functions.
cd "$(dirname "${BASH_SOURCE[0]}")/../.."
export LC_ALL=C.UTF-8

# A package counts as there when Debian has it installed or when it names a command that is there.
missing_packages() {
  local installed package
  installed=" $(dpkg-query -W -f '${db:Status-Abbrev}${Package} ' 2>/dev/null | sed 's/ii  *//g') "
  for package in $(grep -v '^#' packages.txt) "$@"; do
    [[ $installed == *" $package "* ]] || command -v "$package" >/dev/null || echo "$package"
  done
}

# install_packages [PACKAGE ...]: those of packages.txt, and these.
install_packages() {
  local missing sudo=""
  missing=$(missing_packages "$@" | tr '\n' ' ')
  [ -n "$missing" ] || return 0
  [ "$(id -u)" = 0 ] || sudo=sudo
  echo "Installing from Debian: $missing"
  $sudo apt-get update -qq
  $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# Drawings and fonts come from npm packages; they are installed again only when their list has changed.
install_drawings() {
  cmp -s assets/package-lock.json build/npm/installed.json && return 0
  echo "Installing drawings and fonts"
  mkdir -p build/npm
  cp assets/package.json assets/package-lock.json build/npm/
  npm ci --prefix build/npm --ignore-scripts --no-audit --no-fund --loglevel=error
  cp assets/package-lock.json build/npm/installed.json
}

# How far the build is, from its log: on one line that moves or, where nobody watches, on another one now and then.
show_progress() {
  local line percent next=30
  SECONDS=0
  while read -r line; do
    [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]] || continue
    percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
    if [ -t 1 ]; then
      printf '\r%3d %%' "$percent"
    elif ((SECONDS >= next)); then
      printf '%3d %%\n' "$percent"
      next=$((SECONDS + 30))
    fi
  done
  [ ! -t 1 ] || printf '\r     \r'
}

# build PRESET [TARGET ...]
build() {
  local preset=$1 log=build/$1.log
  shift
  mkdir -p build
  [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" >"$log" 2>&1 || { cat "$log"; exit 1; }
  cmake --build --preset "$preset" ${*:+--target "$@"} 2>&1 | tee "$log" | show_progress || { grep -v '^\[[0-9]*/[0-9]*\] [BL]' "$log" | head -n 80; exit 1; }
}
