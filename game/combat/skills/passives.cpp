/*
 * Applies a skill's passive effects to a unit and takes them back. The table pairs icons with
 * changes; RowsOf finds the rows of a skill by its ID or its icon, and BeiDongSkillAdd runs them
 * in the order of the table. The two questions at the end use the same lookup, so a new row is at
 * once applied, recognised and classed by its kind. Nothing here notes which skills a unit has:
 * the caller must match each removal with an earlier application and pass the same KeptAmounts to
 * both.
 */
#include "game/combat/skills/passives.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "game/combat/skills/passive_changes.h"

namespace ember {
namespace {

using namespace passive;
using enum From;
using A = BaseSkillAttribute;
using T = TroopAddAttribute;

// Bits that can be joined: kLeader | kPersistent is 3, and each is tested with & on its own. A
// further kind needs the next free bit, 4.
enum PassiveKind {
  // BeiDongSkillAdd does not look at this bit and treats such rows like the others. It only feeds
  // the answer of IsPersistentPassiveSkill, by which a caller can tell these skills apart.
  kPersistent = 1,  // survives a reset
  kLeader = 2,      // only for heroes and bosses, whose troops then take their bonuses anew
};

// One effect of one icon. Kept and Replaced record amounts by icon and a skill ID or 0, not by
// row, so two rows of the same icon must not both use Kept, nor both use Replaced: the second
// would find the first one's amount and add only the difference. In the table each icon has at
// most one such row, as ChongJiPao has Cannon beside two plain additions.
struct Passive {
  // Only a view, which also serves as key in the lookup of RowsOf and in the kept amounts. The
  // text behind it must outlive both, as the literals of the table do.
  std::string_view icon;
  // Runs for applying and for removing alike, so it has to handle both, either through the sign in
  // Base and Factor or by asking applies.
  Change change;
  // 0 stands for a row that works on any unit and is not persistent.
  int kind = 0;
};

// An icon may have several rows. Without a word on it, the amount is the skill's base.
const Passive kPassives[] = {
    // Values.
    {"Gongjili", Own(&StatusC::LongTimeBeidongAtkAdd), kPersistent},
    {"Liliangzhufu", Own(&StatusC::LongTimeBeidongAtkAdd), kPersistent},
    {"qishizhang", Own(&StatusC::LongTimeBeidongAtkAdd), kPersistent},
    {"qishizhang", Own(&StatusC::LongTimeBeidongDefAdd), kPersistent},
    {"Fangyuli", Own(&StatusC::LongTimeBeidongDefAdd), kPersistent},
    {"Naili", Own(&StatusC::LongTimeBeidongDefAdd), kPersistent},
    {"Faqiangtisheng", Own(&StatusC::LongTimeBeidongApAdd), kPersistent},
    {"damofashu", Own(&StatusC::LongTimeBeidongApAdd), kPersistent},
    {"Gongsutisheng", Own(&StatusC::LongTimeBeidongAtkCdAdd), kPersistent},
    {"Qianggong", Own(&StatusC::LongTimeBeidongAtkRangeAdd), kPersistent},
    {"Chipin", Own(&StatusC::LongTimeBeidongMoveAdd), kPersistent},
    {"Shengmingjiahu", FlatHitPoints, kPersistent},
    {"Shouzuzhixue", FlatHitPoints, kPersistent},
    {"Shengmingtisheng", PercentHitPoints, kPersistent},
    {"Moli", PercentSpellPower, kPersistent},
    {"Tianshizhufu", AngelsBlessing, kPersistent},
    {"Yuanguzhishi", AncientKnowledge, kPersistent},
    {"mofazhiyuan", Attr(&A::upApFactor, HundredthOfBase), kPersistent},
    {"FaShiBiHu", Attr(&A::fashibihu, HundredthOfBase)},
    {"guangsujian", Own(&StatusC::guangsujian)},
    {"zhanfa", Own(&StatusC::zhanfa)},
    {"Mofakangxing", [](const Use& use) { use.unit.baseHData.ApDef += use.Base(); }},
    {"Jiansheng", BaseValue(&BaseHData::Atk)},
    {"Shouzuzhihun", BeastSoul},
    {"Shouzudanwei", Sturdy},
    {"Mofajiazu", BaseValue(&BaseHData::Ap)},
    {"Mofajiazu", Attr(&A::mofajiazu)},
    {"zhanshen", BaseValue(&BaseHData::Atk)},
    {"zhanshen", Own(&StatusC::zhanshen, Factor)},
    {"Feixingmofa", Flight},
    {"Feixingmofa", Attr(&A::feixingmofa)},
    {"xingzhe", Added(&BaseHData::Move)},
    {"xingzhe", Own(&StatusC::xingzhe)},
    {"sheshouzhihun", Added(&BaseHData::Move)},
    {"sheshouzhihun", Added(&BaseHData::AtkRange)},
    {"sheshouzhihun", Attr(&A::gongsutisheng, Factor)},
    {"ChongJiPao", Added(&BaseHData::AtkRange)},
    {"ChongJiPao", Attr(&A::aoeAtkPercent, Factor)},
    {"ChongJiPao", Cannon},

    // The shots of an attack.
    {"SanXianGongJi", Attr(&A::sanxianAtk)},
    {"SanShe", Attr(&A::sanshe)},
    {"FenLieGongJi", Attr(&A::wutoulongAtk)},
    {"Fenlie", Attr(&A::fenlie)},
    {"Fenlie", Attr(&A::fenlieCount, Factor)},
    {"CiYuanBo", Attr(&A::ciYuanBo, Factor)},
    {"Fanweigongji", Attr(&A::aoeAtkPercent, Factor)},
    {"Tanshegongji", Own(&StatusC::tanshegongji)},
    {"Leiming", MagicStrike(&A::leiming)},
    {"Huoqiugongji", MagicStrike(&A::huoqiugongji)},
    {"Longji", MagicStrike(&A::longji)},
    {"BingJingJi", MagicStrike(&A::bingjingji)},
    {"Shuangxiuzhe", DualStrike},

    // Damage dealt.
    {"Zhimingyiji", Attr(&A::critAtkPercent, Factor)},
    {"Zhimingyiji", Attr(&A::critAtkHurt, HundredTimesBase)},
    {"HuiXinYiJi", Attr(&A::huixinPercent, Factor)},
    {"HuiXinYiJi", Attr(&A::huixinHurt, HundredTimesBase)},
    {"Linghundaji", Attr(&A::linghundaji, TenthOfBase)},
    {"Linghundaji", Attr(&A::linghundajiP, Factor)},
    {"HunDunGongJi", Attr(&A::hundungongji, HundredthOfBase)},
    {"Lianji", Attr(&A::damageUp)},
    {"Zhuiji", Attr(&A::damageUp)},
    {"Dafashi", Attr(&A::dafashi), kPersistent},
    {"Duochongshifa", Attr(&A::apCritPercent)},
    {"Chuantou", Attr(&A::chuanTou)},
    {"Feifanyiji", Attr(&A::feifanyiji)},
    {"DieJiaGongJi", Attr(&A::diejiagongji)},
    {"JuZiZhan", Attr(&A::diejiagongji)},
    {"Chuanci", Attr(&A::chuanci)},
    {"Yongzhe", Attr(&A::yongzhe)},
    {"Wujuqiangzhe", Attr(&A::wujuqiangzhe)},
    {"Nvwang", Attr(&A::nvwang)},
    {"ShengZheHuiGui", Attr(&A::shengzhehuigui)},
    {"Gongchengshu", Attr(&A::gongchengshu)},
    {"Xianfachaodu", Attr(&A::xianfachaodu)},
    {"Shenggongji", Attr(&A::shenggongji)},
    {"Sishenliandao", Attr(&A::sishenliandao)},
    {"MinMie", Attr(&A::minmie)},
    {"MinMie", Attr(&A::shanghaiUp)},
    {"cikexintiao", Own(&StatusC::cikexintiao)},
    {"Huoxifashu", Element(Elementala::Fire)},
    {"Shuixifashu", Element(Elementala::Water)},
    {"Tuxifashu", Element(Elementala::Earth)},
    {"Qixifashu", Element(Elementala::Wind)},
    {"Guangxifashu", Element(Elementala::Light)},
    {"Anxifashu", Element(Elementala::Dark)},

    // What else a hit does.
    {"Xixue", Attr(&A::xixue)},
    {"Daxixue", Attr(&A::xixue)},
    {"FaShuXiXue", Attr(&A::fashuxixue)},
    {"QiBingChangQiang", Attr(&A::qibingchangqiang)},
    {"Zhuwang", Attr(&A::zhuwang)},
    {"HuDunMoFa", Attr(&A::hundunmofa)},
    {"shougezhe", Own(&StatusC::shougezhe)},
    {"Xianfa", Inflicts(&StatusC::myBuffDict)},
    {"Jianyisu", Inflicts(&StatusC::myBuffDict)},
    {"Dusu", Inflicts(&StatusC::myBuffDict)},
    {"Kongju", Inflicts(&StatusC::myBuffDict)},
    {"Mabi", Inflicts(&StatusC::myBuffDict)},
    {"Yunji", Inflicts(&StatusC::myBuffDict)},
    {"Meihuo", Inflicts(&StatusC::myBuffDict)},
    {"Chenmogongji", Inflicts(&StatusC::myBuffDict)},
    {"ChaoZhongQuan", Inflicts(&StatusC::myBuffDict)},
    {"Pofang", Inflicts(&StatusC::myBuffDict)},
    {"Chanrao", Inflicts(&StatusC::myBuffDict)},

    // Kills and deaths.
    {"Nueduoshu", Attr(&A::nueduoshu)},
    {"Shoumingkongzhi", Attr(&A::shoumingkongzhi)},
    {"Gesongzhe", Attr(&A::gesongzhe, TenthOfBase)},
    {"Mofajin", Attr(&A::mofajin, TenthOfBase)},
    {"wuxianlan", Attr(&A::mofajin, TenthOfBase)},
    {"Heizhishu", Attr(&A::heizhishu)},
    {"Jinjiwenshu", Attr(&A::jinjiwwenshu)},
    {"Heizhixuqu", DarkPrelude},
    {"Xisheng", TheRow(&StatusC::xisheng)},
    {"DiYuZhiLu", TheRow(&StatusC::diyuzhilu)},
    {"hebao", Own(&StatusC::hebao)},
    {"Tianshizhili", Angel},
    {"Chongsheng", Rebirth},

    // Being struck.
    {"Shanbi", Attr(&A::dodge)},
    {"Gedang", Attr(&A::gedang)},
    {"Yuzhiweilai", Attr(&A::yuzhiweilai)},
    {"ZhiNengFenXi", Attr(&A::zhinengfenxi)},
    {"Wulikangxing", Attr(&A::wukang)},
    {"Longjiashu", Attr(&A::longjiashu)},
    {"Fanshang", Attr(&A::fanshang)},
    {"yilingkexing", Own(&StatusC::yilingkexing)},
    {"yiruoshengqiang", Own(&StatusC::yiruoshengqiang)},
    {"Renxing", Toughness},
    {"JingShenGanRao", Inflicts(&StatusC::myBeBuffDict)},
    {"Wanglingdanwei", Flag(&StatusC::wanglingdanwei)},
    {"Diyudanwei", Flag(&StatusC::diyudanwei)},
    {"Feishenwu", Flag(&StatusC::feishenwu)},
    {"Bingxuedanwei", Flag(&StatusC::bingxuedanwei)},
    {"JiXieDanWei", Flag(&StatusC::jixiedanwei)},
    {"Jingshenmainyi", Flag(&StatusC::jingshenmainyi)},
    {"Chengqiang", Flag(&StatusC::isBuild)},

    // Casts and summons.
    {"Shikongmofa", Attr(&A::magicAddTime)},
    {"Mofachilun", Attr(&A::mofachilun)},
    {"Zhihuiyu", Attr(&A::zhihuiyu)},
    {"Shengqianghua", Attr(&A::shengqianghua)},
    {"Ziranwuyu", Attr(&A::ziranwuyu)},
    {"Nvlei", Attr(&A::nvlei)},
    {"Chuangyuezhe", Attr(&A::chuangyuezhe)},
    {"Xueguo", Attr(&A::xueguo)},
    {"Zhaohuanzhili", Attr(&A::zhaohuanzhili)},
    {"Zhaohuandashi", Attr(&A::zhaohuandashi)},
    {"Zhaohuanmiwen", Attr(&A::zhaohuanmiwen)},
    {"Zhaohuanqiyue", Attr(&A::zhaohuanqiyue)},
    {"Gulonghun", Attr(&A::gulonghun)},
    {"Duilijingjie", Attr(&A::duilijingjie)},
    {"Xinzhijicheng", Attr(&A::xinzhijicheng)},
    {"Jingshenli", MoreSummons},
    {"shuaxin", Own(&StatusC::shuaixin)},
    {"dazhaohuanshi", Own(&StatusC::dazhaohuanshi)},
    {"tuxifashi", Own(&StatusC::tuxifashi)},
    {"dixingdashi", Own(&StatusC::dixingdashi)},

    // The run, and the level.
    {"Xunbaozhe", Attr(&A::xunbaozhe)},
    {"Caifushu", Attr(&A::caifushu)},
    {"Jingjixue", Attr(&A::jingjixue)},
    {"Maoxianjia", Attr(&A::maoxianjia)},
    {"BuChaQian", Attr(&A::buchaqian)},
    {"TianCiShenBing", Attr(&A::tiancishenbing)},
    {"JiJiuXu", Attr(&A::jijiushu, HundredthOfBase)},
    {"FaShuZhiYue", OfLevel(&BattleScene::zhiYueMoFaList)},
    {"TanSheXiShou", OfLevel(&BattleScene::tanSheXiShouList)},

    // What leaders give to their troops.
    {"RenZuLingXiu", Own(&StatusC::campRenZu), kLeader | kPersistent},
    {"SenLinLingXiu", Own(&StatusC::campSenLin), kLeader | kPersistent},
    {"ShouZuLingXiu", Own(&StatusC::campShouZu), kLeader | kPersistent},
    {"BingXueLingXiu", Own(&StatusC::campBingXue), kLeader | kPersistent},
    {"DiYuLingXiu", Own(&StatusC::campDiYu), kLeader | kPersistent},
    {"JiXieLingXiu", Own(&StatusC::campJiXie), kLeader | kPersistent},
    {"WangLingLingXiu", Own(&StatusC::campWangLing), kLeader | kPersistent},
    {"heizhitongshuai", Own(&StatusC::campWangLing), kLeader | kPersistent},
    {"datongshuai", AllCamps, kLeader | kPersistent},
    {"Qidao", Troops(&T::qiDaoAdd), kLeader},
    {"Shenzhilingyu", Troops(&T::qiDaoAdd), kLeader},
    {"JingYingZhanShu", Troops(&T::jingyingzhanshu), kLeader},
    {"TuanZhanLaoJiang", Troops(&T::tuanzhanlaojiang), kLeader},
    {"KeZhiJingYing", Troops(&T::kezhijingying), kLeader},
    {"RenZuJiaHu", Troops(&T::renzujiahu), kLeader},
    {"RenZuJiaHu", Troops(&T::renzujiahuP, Factor), kLeader},
    {"ShouZuJiaHu", Troops(&T::shouzujiahu), kLeader},
    {"SenLinJiaHu", Troops(&T::senlinjiahu), kLeader},
    {"WangLingJiaHu", Troops(&T::wanglingjiahu), kLeader},
    {"DiYuJiaHu", Troops(&T::diyujiahu), kLeader},
    {"BingXueJiaHu", Troops(&T::bingxuejiahu), kLeader},
    {"BuDuiMoJi", Troops(&T::moji), kLeader},
    {"BuDuiSheCheng", Troops(&T::rangeAdd), kLeader},
    {"BuDuiYiSu", Troops(&T::moveAdd), kLeader},
    {"YuanChengShangHai", Troops(&T::farAtkUp), kLeader},
    {"JianSheFangHu", Troops(&T::jianshefanghu), kLeader},
    {"MoFaFanghu", Troops(&T::magicDamageDown), kLeader},
    {"JinZhanFanghu", Troops(&T::nearDamageDown), kLeader},
    {"YuanChengFangHu", Troops(&T::farDamageDown), kLeader},
    {"tulongzhe", Flag(&StatusC::tulongzhe), kLeader},
    {"emobudui", Flag(&StatusC::emobudui), kLeader},
    {"gongchengdashi", SiegeMaster, kLeader},
};

// Skills 701 to 799, whatever their icon: a percent for one kind of troop.
const Passive kTroopBonus{"",
                          [](const Use& use) {
                            // Here the factor names a kind of troop and is no amount. It is read
                            // straight from the row because Use::Factor turns negative on removal:
                            // for troop 12 it would look for -12 and leave the entry behind.
                            const int troop = use.skill->SkillFactor;
                            std::map<int, int>& percents = use.unit.leaderAddTroopAttri.troopIdDict;
                            // Erasing first serves both directions: removal ends here, and
                            // applying starts without an old entry. The percent is replaced, not
                            // summed: if troop 12 had 15 and a skill with a base of 20 is applied,
                            // it has 20 afterwards.
                            percents.erase(troop);
                            if (use.applies) percents[troop] = use.Base();
                          },
                          kLeader | kPersistent};

// The rows that make up a skill's effect, in the order of the table, or an empty list when it has
// none. The lists are static, so the returned reference stays valid after the call.
const std::vector<const Passive*>& RowsOf(const Skills& skill) {
  static const std::vector<const Passive*> kNone, kTroopBonusRows{&kTroopBonus};
  // Built once, at the first call, and kept from then on. kPassives is itself filled when the
  // program starts, so the first call must come after that, not from the start-up of a global in
  // another file.
  static const auto kByIcon = [] {
    std::unordered_map<std::string_view, std::vector<const Passive*>> byIcon;
    // The loop variable has to be a reference: the index stores the addresses of the rows in
    // kPassives, which never move, while those of copies would dangle. Rows that share an icon are
    // gathered in one list, so zhanshen gets two entries.
    for (const Passive& row : kPassives) byIcon[row.icon].push_back(&row);
    return byIcon;
  }();
  // Tested before the icon, so a skill with ID 750 gets the troop bonus alone, even if its icon
  // stands in the table. Both ends belong to the range; 700 and 800 go by their icon.
  if (skill.ID >= 701 && skill.ID <= 799) return kTroopBonusRows;
  // The match is exact, letter case included: an icon spelled xixue would not find the row Xixue,
  // and the skill would count as one without passive effect.
  const auto found = kByIcon.find(skill.Icon);
  return found == kByIcon.end() ? kNone : found->second;
}

}  // namespace

// Applies the skill, or removes it when isOut is true. Removal relies on `kept` being the one used
// for applying: Shouzudanwei with 20 percent of a base of 500 adds 100 and records it there, and
// with another KeptAmounts there would be nothing recorded to take back. `skill` must not be null.
void BeiDongSkillAdd(StatusC& unit, const Rec<Skills>& skill, bool isOut, KeptAmounts& kept) {
  // All rows read the same skill. For Zhimingyiji with a SkillBase of 2 and a SkillFactor of 15,
  // the first adds 15 to critAtkPercent and the second 200 to critAtkHurt. A skill without rows
  // changes nothing.
  for (const Passive* row : RowsOf(*skill)) {
    const bool leads = row->kind & kLeader;
    // Skips the row and not the whole skill. The test is the same for applying and removing, so a
    // unit that got nothing from a row loses nothing by it later, as long as it has not become or
    // ceased to be a hero or boss in between.
    if (leads && !unit.isHero && !unit.isBoss) continue;
    // The Use lives only for this call and holds references to the unit, the skill and the kept
    // amounts, so a change must not store it for later.
    row->change({unit, skill, !isOut, row->icon, kept});
    // Comes after the change, so that the troops take the leader's new values, and runs on removal
    // too, so that they lose the bonus again. It is called for each leader row: RenZuJiaHu, with
    // two of them, refreshes twice.
    if (leads) Battle().RefreshLeaderAddTroop(unit.isHero);
  }
}

// Depends on the skill alone. It is true for a leader's skill as well when the unit that holds it
// is neither hero nor boss and would get nothing.
bool HasPassiveEffect(const Skills& skill) { return !RowsOf(skill).empty(); }

// One persistent row is enough to make the whole skill persistent, and a skill without rows is
// not. Rows that share an icon should therefore agree in this bit, as they do throughout the
// table. Skills 701 to 799 are persistent through kTroopBonus.
bool IsPersistentPassiveSkill(const Skills& skill) {
  return std::ranges::any_of(RowsOf(skill), [](const Passive* row) { return (row->kind & kPersistent) != 0; });
}

}  // namespace ember
