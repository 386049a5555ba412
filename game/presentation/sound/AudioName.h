// The sounds that `AudioController` plays. Each is the name of a clip in "Audio/". Authored files store the
// numbers, so keep the order.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(
    AudioName, DrawWait, Draw, Fire, Target, Scream, Wail, None, Start_Glass, UI_Music, UI_Button, UI_BuyProp,
    UI_PlayerLevelUp, UI_TalentLevelUp, UI_PanelOpen, UI_EquipWeapon, UI_WeaponPartLevelUp, UI_EnterBattle,
    UI_ExitBattle, Battle_LightBreak, Battle_AKFire, Battle_SniperFire, Battle_PistolFire, Battle_Win,
    Battle_Fail, Battle_Fire_HandCross, Battle_Fire_Hidden, Battle_Fire_CompositeBow,
    Battle_Draw_CompositeBow, Battle_ArrowFly, Battle_PlayerCompositeBowReload, Battle_PlayerHiddenReload,
    Battle_PlayerHandCrossReload, Battle_Glass, Battle_BG_Rain, Battle_BG_1, Battle_BG_2, Battle_BG_3,
    Light_Broken, Money_Spend, Diamond_Spend, UI_PanelClose, UI_returnBtn, Challenge_completed,
    Battle_BG_Sea_wave, Fear_man_1, Fear_man_2, Fear_man_3, Fear_man_4, Fear_man_5, Teach_enter, Teach_leave,
    Jump, run1, Cable_drop, Hit_anima, Hit_stone, Hit_metal, Hawk_Eye, Helicopter_flight,
    Break_the_chandelier, Break_wooden_box, blast, BOSS_enter, BOSS_pull, BOSS_block, BOSS2_enter, BOSS2_pull,
    Break, Car_move, Play_move, BOSS_Execution, piggy_add, piggy_open, Page_slide, UAV_flight, Diamond_Add,
    Money_Add, Play_move_1, Play_move_2, Play_move_3, Scream_man_1, Scream_man_2, Scream_man_3, Scream_man_4,
    Scream_man_5, Boss_die_Cross, Successful_Purchase, Battle_CompositeArrowFly, Breathing_1, Breathing_2,
    Breathing_3, npcshuaidao, boss03muxiangzi, fangun, biandianxiangbaozha, boss03_enter, none, boss04_enter,
    Smoke_Bomb, Flash_Bomb, WangWang, Guangqiu_xuli, GUangqiu_baozha, chapter05_01, chapter05_02, Boss_Aoao,
    ceshiyinxiao, Downgrade, Rankup, Stone_01, Stone_02, Stone_03, Stone_04, Stone_06, Play_hurt, Play_dead,
    Kill_enemy, Skill_ready, Skill_01, Skill_02, Skill_03, Skill_04, LensChange, Time_end, Lose_01, Battle_01,
    Battle_02, Dun_PoSui, Monster, CultistsAttack, SnowBeast, Bear, Bishop_Shield, Explode, Bishop_Skill,
    Timeline_Boss6, Satan_timeline, Timeline_Boss7, BOSS_chujue_AXiLuo, BOSS_chujue_AXiLuo_Success,
    Timeline_AXLCJ_TaiDao, Timeline_YBJJ7, Ghost_Show, Ghost_ShieldBroken, MaTi, GambleReward,
    BOSS_AXiLuo_ActionRight, YaoLing, jijiaxingzou, codename9, jijiasheji, jijiabaozha, bosss8ruchang1,
    bosss8ruchang2, bosss8ruchang3, bosss8ruchang4, bosss8ruchang5, rccj1, rccj2, rccj3, rccj4, rccj1succ,
    rccj2succ, rccj3succ, rccj4succ, rccj1def, rccj2def, rccj3def, rccj4def, boss8kill, CJHR_8, pvpfumo,
    pvpbaoji, saomiaoquanchang, zhishengjiluoxuanjiang, shuilei, shayuchushui, eaglefuchong, eagleFly2,
    eagleFly1, kuaiting, RPGFire, RPGFly, haidaotoutou, haidaotoutoudun, chujuehaidaotoutou, BOSS9Attack,
    BOSS9Hurt, BOSS9EyeFire, BOSS9EyeWait, RCDH9, Boss9RCDH, zhishengjifail, zhishengjisuc, zhisheng1,
    BOSS9QTE, BOSS9QTESuc, BOSS9QTEFail, haidaotoutouAttack, DYLQDie, DYLQExp, ZombieDie, YoumoDie,
    YoumoZibao, DYLSJiGuang, DYLSDaJiGuang, DaJiGuangHit, DYLSFlashing, SpiderDie, SpiderBreak, RouDunPao1,
    RouDunPao2, BrokenDun, Tower, RouDunDie, LSChongFeng, LSXuanFeng, LSBaoZha, LSDie, BrokenLS,
    ShuiJingJiaXueShouBu, ShuiJingJiaXueShuiJing, GongJiZheJiNeng, Skill_HuDunShengCheng, Skill_HuDunBaoZha,
    Skill_HuDunShouBu, Skill_JianYuShouBu, Skill_JianYuTeXiao, Skill_FaQiuShouBu, Skill_LeiDianTeXiao,
    BossComeOn, NextEnemy, DoorOpen, DoorClose, CrystalDie, CrystalKillAll, GVEWin, GVELose, GetSoul,
    ShenMoKaiChang, ShenMoBaoXiang, kaichanghuoyan, PaoTai_Broken, DYLSJiGuangSheChu, DYLSChongJiBo,
    DYLSNuHou, BrickBroken, C10_BOSS_Enter, ElephantAttack, ElephantScare, FlowerpotBroken, SelfDestruction,
    C11_BOSS_Enter, Werewolves_roar, Stone_Flying, ArmourActive, BigArmourActive, ArmourAttack, ArmourRun,
    Knife_Attack, Knife_BackIdle, Knife_Close, Knife_Extention, Knife_Start, ArrowQTE01, ArrowQTE02, Skill_05,
    ArrowQTE2_01, ArrowQTE2_02, ArrowQTE2_03, C12_BossEntrance, C12_LiftTheStone, C12_AfterQTE, C12_BeforeQTE,
    C12_QTEFail, C12_ExecuteBOSS, C12_LittleMonsterBorn, C12_BeHitDizzy, C12_IntoCar, C12_GetOff, C12_BeHit,
    C12_Summoner, C12_BOSSHit, cannon_car, C13BOSSEntrance, Tank, PVPSkill_Bomb, PVPSkill_HD,
    pvpskill_shanguang, pvpskill_gedang, YoumoZibao1, UI_BGM, BGM_Battle1, BGM_Battle2, tongyonganniu,
    tanchuangdakai, tanchuangguanbi, jinggao1, zhangjiejiesuo, huodehuangjin, libaotanchuang, huodewuqi,
    zhaungbeiwuqi, matching1, matching2, zhifuhuangjin, touzi, Dialog, BOSSjisha, oneshotkill, perfactkill,
    BOSSqiehuan, BOSSjinru, huodechaopiao, Reward1, guanqshengli, guanqshibai, taiqiwuqi, kaijing, guanjing,
    beijingtiaozheng, Player_Injured, SPAS12kaihuo, penxue1, penxue2, shedaoqiangshang, shedaoshuishang)

} // namespace game
