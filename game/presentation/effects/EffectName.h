// The short effects that the game can play. Each is a template with the same name in "Effect/".
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(EffectName, Blood, Bloodstain, BottleBroken, AiShot, AiShotSmoke, Hit_lose, HidderDartsHit,
             Explosion_DiaoDeng, ExploreLantern, Explosion002, Hit_Glow, Hit_BianYaQi, Smoke_Box,
             BianYaQi_HuoXing, Hit_Concrete, Smoke_MieHuoQi, ShanGuangDan_Glow, XiangJi_Glow, BOSS_Yanwudan,
             Smoke_YanWuDan, GouTouMao, Mummy_smoke, ShuiJingExp, Guangqiu_Exp, Hit_Mummy, Rain01,
             Guangqiu_Black, Guangqiu_BlackExp, Guangqiu_juji, Exp_blood, Exp_Rouqiu, Mofazhao, Mofazhao_exp,
             Mofazhao_glow, FaZhang_Glow, FaZhang_GlowLoop, YongBingSaoMiao, Exp_glass, Muzzle_jijia,
             Hit_jijiaguai, FangYuTa_C_GongJi, gongjizhe_hited, fangyuta_up, diyu_guaiwu_hited,
             tiantang_guaiwu_hited, Hit_metal, Player_Bullet, Exp_jianzhu, SiWang_Xue, Muzzle_qiang,
             Muzzle_qiang_02, Zidan_NPC, Zidan_Player, Zidan_Player_02, Zidan_Player_xiandan_guiji, Hit_BoLi,
             PenXue02, ClothBlood, BuildBlood1, BuildBlood2, Smoke_jianzhu, Muzzle_NPC_AK, Muzzle_NPC_Pistol,
             Hit_JinShu, Hit_Shui, PenXue03_Loop, Exp_jianzhu02, Exp_keji, Exp_youtong, Exp_che,
             Shui_KuaiTing_Player, Shui_FanChuan, FanChe_Huo, Exp_Da, ZhiShengJi_Huo, Exp_ZSJ_tian,
             Exp_ZSJ_dimian, XiangJi_glow_2, BuildBlood3, BuildBlood4, YanHua_cheng, YanHua_zi, Exp_RPG,
             RPG_KaiHuo, Tank_KaiHuo, Exp_DaoDan, Hit_Tank, Exp_Tank, Tank_HeiYan, DanKong01, Exp_shuilei,
             Muzzle_Player_Pistol, Exp_Landmine, Street_lamp_Bao, Hit_BoLi02, DiaoLuoYan_Shu, Exp_DaoDanXiang,
             DiaoLuoYan_guanggaopai1, DiaoLuoYan_GuangGaoPai3D, PenXue04, PenXue05, Hit_Grass, Hit_Snow,
             Hit_Sand)

} // namespace game
