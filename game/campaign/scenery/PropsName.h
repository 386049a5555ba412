// The kinds of props. Their names are also those of their templates, and level files contain their numbers,
// so never change either.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(PropsName, Lamp, Lantern, Bottle01, Bottle02, Bottle03, Lamp1, Bomb, Can, CargoBox, TanZhaoDeng,
             BianYaQi, YeZi, Feng, Box01, XiangZi, JYCK_SJ, Killer_China, FireExtinguisher, SheXiangTou,
             yinxiang, huapen, Lamp2, TriggerMine, TimerMine, CowDeath, BearDeath, SnowBeastDeath,
             MonsterDeath, Body_Bag, ShiKuai, Computer, war_machineDeath, ShuiLei, chongfengzhou, AK47,
             Diao_Shan, PropTree, Gargoyle_Stone, Ore, OilDrum, Vehicle_Boat_01, Vehicle_Bus_01,
             Vehicle_Car_01, Vehicle_PoliceCar_01, Vehicle_SUV_01, Vehicle_Taxi_01, Vehicle_Helicopters_01,
             Vehicle_Helicopters_03, Vehicle_Limousine_01, Vehicle_Limousine_02, Vehicle_Limousine_03,
             Vehicle_Limousine_04, Vehicle_Pickup, Vehicle_Van_01, Vehicle_Van_02, Vehicle_ArmoredCar_01,
             Vehicle_Jetski_01, Vehicle_Speedboat_01, Vehicle_Helicopters_02,
             Vehicle_PoliceCar_01_OpenAlarmLamp, Smoke_che, Vehicle_Motorcycle_01, Vehicle_Motorcycle_02,
             Weapon_box, Vehicle_Van_03, jiangtai, Camera, Exp_jianzhu, DamagedCan, roof07, roof08, roof09,
             house_25, house_26, house_27, Vehicle_Car_01_Light, Vehicle_PoliceCar_01_Light,
             Vehicle_PoliceCar_01_AlarmLight, Vehicle_Taxi_01_Light, Vehicle_SUV_01_Light,
             Vehicle_Bus_01_Light, Vehicle_Limousine_01_Light, Vehicle_Limousine_02_Light,
             Vehicle_Limousine_03_Light, Vehicle_Limousine_04_Light, Vehicle_Pickup_Light,
             Vehicle_Van_01_Light, Vehicle_Van_02_Light, Vehicle_ArmoredCar_01_Light, miehuoqi, Lajixiang,
             SceneCollider, Smoke_jianzhu, roof15, billboard_08, billboard_16, billboard_18, house_04,
             house_06, house_07, house_08, house_10, house_12, house_15, house_20, house_22, house_23,
             house_29, prop_35, roof01, newyork02guan, newyork06guanyou, newyork06guanzuo, newyork09guan,
             newyork13guanzuo, newyork13guanyou, newyork22guanyou, newyork24guanzuo, newyork28guanyou, Stall,
             Gatling, Vehicle_LongCar, Fubiao, Landmine, Luzhang, Shuilei, Vehicle_Car_02, Vehicle_Car_03,
             Vehicle_Car_04, Vehicle_Car_05, baiyuanmeijin, items, Vehicle_SWATCar, LapTop,
             Box_Male_Qiangjiebao, Male_Qiangjiebao, yinxiang_drop, LuZhang1, LuZhang2, LuZhang3, LuZhang4,
             GuangGaoPai1, GuangGaoPai3D, GuangGaoPai3D_UnBroke, Street_lamp, Tree_01_Dao, DaoDanXiang)

} // namespace game
