# Shared by ./play, ./check and the players under tests/play/: which Debian packages are needed, and how to get them.
# README.md names them for uninstalling, but for those that a desktop needs as well.

GAME_PACKAGES=(clang-19 cmake ninja-build fonts-noto-cjk fluid-soundfont-gm libgl1-mesa-dri
  libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev libfontconfig-dev libfluidsynth-dev libvorbis-dev
  libglm-dev librecast-dev libsqlite3-dev nlohmann-json3-dev libpugixml-dev libstb-dev libfmt-dev libzstd-dev
  libcurl4-openssl-dev ca-certificates)
TEST_PACKAGES=(libclang-rt-19-dev libgtest-dev libgmock-dev libbenchmark-dev clang-format-19 ccache mold libegl1 openssl)

# Prints those of the named packages that are not installed.
missing_packages() {
  local installed package
  installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "$@" 2>/dev/null || true)
  for package in "$@"; do
    [[ $'\n'$installed$'\n' == *$'\n'"installed $package"$'\n'* ]] || echo "$package"
  done
}

as_root() {
  if ((EUID == 0)); then "$@"; else sudo "$@"; fi
}

# Waits for its turn, and asks nothing.
apt_get() {
  as_root env DEBIAN_FRONTEND=noninteractive apt-get -y -o DPkg::Lock::Timeout=600 \
    -o DPkg::Options::=--force-confold "$@"
}

# An installation that was broken off, by a full disk say, bars every later one until it is mended. One unreachable
# source of packages is no reason to give up: the installation tells whether it matters.
install_packages() {
  if [[ -n $(as_root dpkg --audit) ]]; then
    as_root env DEBIAN_FRONTEND=noninteractive dpkg --force-confold --configure -a
    apt_get --no-remove -f install
  fi
  apt_get update
  apt_get install --no-install-recommends "$@" && apt_get clean
}

# A build holds the place of its sources, so it is of no use after the game's folder was moved or copied.
is_configured() {
  [[ -f $1/build.ninja && $(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null) -ef $ROOT ]]
}

# configure FOLDER OPTION...: only once, since the build renews itself from then on.
configure() {
  is_configured "$1" || cmake --fresh -S "$ROOT" -B "$1" -G Ninja "${@:2}"
}

# Prints nothing unless it fails.
install_for_tests() {
  local missing log=$ROOT/build/install.log
  mkdir -p "$ROOT/build"
  mapfile -t missing < <(missing_packages "${GAME_PACKAGES[@]}" "${TEST_PACKAGES[@]}")
  ((${#missing[@]} == 0)) || install_packages "${missing[@]}" >"$log" 2>&1 || { tail -n 50 "$log" >&2 && return 1; }
}

# The build in which tests run. Prints nothing unless it fails.
build_for_tests() {
  local log=$ROOT/build/check.log
  install_for_tests || return
  {
    configure "$ROOT/build/check" -DEMBERVEIL_TESTS=ON -DEMBERVEIL_STRICT=ON -DEMBERVEIL_MADE="$ROOT/build/made" &&
      ninja -C "$ROOT/build/check" -k 10 "$@"
  } >"$log" 2>&1 && return
  grep -vE '^\[[0-9]+/[0-9]+\] ' "$log" | tail -n 150 >&2
  return 1
}
