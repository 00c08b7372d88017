// What stands on a map. What a kind is called and looks like says `DisplayOf` (migong_event.h).
#pragma once

namespace ember {

enum class MiGongEventType {
  RandomAllMonster = 1,  // a group of mixed creatures
  RandomSingleMonster,   // a group of one creature
  BoxSkill,              // one skill, free
  SkillUpShop,
  JinHuaShenDian,  // the shrine of evolution
  AllRecover,
  SingleRecover,
  PowerUpShop,  // the war statue
  SkillShop,
  ForgetSkill,
  DiFang1,
  DiFang2,
  DiFang3,
  MpRecover,
  BuyTroop,
  TimeBack,
  SpecialPk,    // a duel with a troop
  MirrorPk,     // and with the hero's mirror image
  FuHuoGod,     // revives troops
  BianHuaShop,  // transformation skills
  TreasureBox,
  MoreTroop,
  GuaiWuUp,
  MoreSkillShop,
  JingYingGuai,  // an elite group

  // Kinds of floors.
  Boss = 51,
  AtkCastle,
  DefCastle,
  HelpAlly,
  EscortAlly,

  Portal = 99,
  YinDao = 101,  // of the tutorial
  YinDao2,
};

}  // namespace ember
