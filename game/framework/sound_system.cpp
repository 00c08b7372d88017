/*
 * Plays clips by name on channels that are found by layer. A clip in the cache sounds at once; for
 * another, Play notes the name in the channel's awaited and starts a load, whose arrival plays it
 * only if that name still stands there. A later Play or Stop on the channel thus overrides the
 * request without ending the load.
 */
#include "game/framework/sound_system.h"

#include <algorithm>

#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "game/framework/asset_systems.h"

namespace ember {
namespace {

const RegisterComponent<SoundRoot> kRegistered("SoundRoot");

}  // namespace

void SoundRoot::OnCreated() { KeepAcrossScenes(Owner()); }

SoundSystem::SoundSystem() {
  const Ref<Object> object = FindObject("SoundRoot");
  if (!object) return;
  const Ref<SoundRoot> root = object->Get<SoundRoot>();
  // Filled here and not resized afterwards: the load callback in Play holds an iterator into this
  // vector.
  channels_ = {{SoundLayer::UI, root->UI->Add<SoundSource>()},
               {SoundLayer::BG, root->BG->Add<SoundSource>()},
               {SoundLayer::Game, root->Game->Add<SoundSource>()}};
}

void SoundSystem::Channel::Play(const std::string& name) {
  awaited.clear();
  if (!source) return;
  source->loop = layer == SoundLayer::BG;
  if (source->loop && source->ClipName() == name && source->IsPlaying()) return;
  source->Play(name);
}

void SoundSystem::Play(const std::string& name, SoundLayer layer) {
  // Compares the whole value, so UI | BG, which is 0x11, matches no channel.
  const auto channel = std::ranges::find(channels_, layer, &Channel::layer);
  if (channel == channels_.end()) return;
  if (cache.contains(name)) return channel->Play(name);
  channel->awaited = name;
  const auto arrived = [this, channel, name](const SoundClip*) {
    cache.insert(name);
    // If A and then B are asked for while both load, A's arrival finds B awaited and merely enters
    // the cache.
    if (channel->awaited == name) channel->Play(name);
  };
  Service<ILoadAsssetSystem>().LoadAssetAsync(name, arrived, false);
}

void SoundSystem::Stop(SoundLayer mask) {
  for (Channel& channel : channels_) {
    if (!channel.IsIn(mask)) continue;
    channel.awaited.clear();
    channel.source->Stop();
  }
}

void SoundSystem::ContinePlay(SoundLayer mask) {
  for (const Channel& channel : channels_) {
    if (channel.IsIn(mask)) channel.source->Play();
  }
}

void SoundSystem::SetVolume(float volume) {
  for (const Channel& channel : channels_) {
    if (channel.source) channel.source->SetVolume(volume);
  }
}

}  // namespace ember
