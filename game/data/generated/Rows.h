// Rows of the generated tables: how characters and props look, and which clips there are.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game::Config {

struct ChapterData {
    int32_t ID = 0;
    std::string Scene;
    std::vector<std::string> Atmosphere;
    REFLECT(ChapterData, void, ID, Scene, Atmosphere)
};

struct ConditionsData {
    int32_t ID = 0;
    std::string Conditions, ConditionsName, ConditionsType;
    REFLECT(ConditionsData, void, ID, Conditions, ConditionsName, ConditionsType)
};

struct BehaviorTreeData {
    int32_t ID = 0;
    std::string BehaviorTree, BehaviorTreeName, BehaviorTreeType;
    REFLECT(BehaviorTreeData, void, ID, BehaviorTree, BehaviorTreeName, BehaviorTreeType)
};

// An ordinary character's look.
struct AIModelData {
    int32_t ID = 0;
    std::string Model; // "1_4": one of these rows of CombinationData, by chance
    std::string ModelName;
    REFLECT(AIModelData, void, ID, Model, ModelName)
};

struct AIGoodsData {
    int32_t ID = 0;
    std::string Model, ModelName, ModelType, ModelRoute;
    REFLECT(AIGoodsData, void, ID, Model, ModelName, ModelType, ModelRoute)
};

// A clip. Its name may stand twice: the first row counts.
struct AnimationData {
    int32_t ID = 0;
    std::string Animation, AnimationName, AnimationBelong, AnimationType, AnimationSexuality, AnimationRoute;
    REFLECT(AnimationData, void, ID, Animation, AnimationName, AnimationBelong, AnimationType,
            AnimationSexuality, AnimationRoute)
};

// Where a kind of prop has its template. A kind may stand twice: the last row counts.
struct ChapterGoodsData {
    int32_t ID = 0;
    std::string PropModel, PropModelName, PropModelRoute;
    REFLECT(ChapterGoodsData, void, ID, PropModel, PropModelName, PropModelRoute)
};

struct ChapterListData {
    int32_t ID = 0;
    std::string Scene, SceneName;
    REFLECT(ChapterListData, void, ID, Scene, SceneName)
};

// IDs count from 0 without gaps.
struct IdleAnimationData {
    int32_t ID = 0;
    std::string StandbyAnimation;
    REFLECT(IdleAnimationData, void, ID, StandbyAnimation)
};

struct BehaviorTreeTypeData {
    int32_t ID = 0;
    std::string BehaviorTreeType;
    REFLECT(BehaviorTreeTypeData, void, ID, BehaviorTreeType)
};

struct AIGoodsListData {
    int32_t ID = 0;
    std::string ModelType;
    REFLECT(AIGoodsListData, void, ID, ModelType)
};

struct AnimationBelongData {
    int32_t ID = 0;
    std::string AnimationBelong;
    REFLECT(AnimationBelongData, void, ID, AnimationBelong)
};

struct CombinationData {
    int32_t ID = 0;
    std::string CombinationName, Head, Hair, Clothes, Pants;
    std::string Sexuality; // "男" wears the male figure, anything else the female one
    REFLECT(CombinationData, void, ID, CombinationName, Head, Hair, Clothes, Pants, Sexuality)
};

struct HeadSkinData {
    int32_t ID = 0;
    std::string HeadModel, HeadModelName, SkinTex, HeadModelRoute;
    REFLECT(HeadSkinData, void, ID, HeadModel, HeadModelName, SkinTex, HeadModelRoute)
};

struct ClothesData {
    int32_t ID = 0;
    std::string ClothesModel, ClothesModelName, ClothesModelRoute;
    std::vector<std::string> Color;
    REFLECT(ClothesData, void, ID, ClothesModel, ClothesModelName, ClothesModelRoute, Color)
};

struct PantsData {
    int32_t ID = 0;
    std::string PantsModel, PantsModelName, PantsModelRoute;
    std::vector<std::string> Color;
    REFLECT(PantsData, void, ID, PantsModel, PantsModelName, PantsModelRoute, Color)
};

struct HairData {
    int32_t ID = 0;
    std::string HairModel, HairModelName, HairModelRoute;
    std::vector<std::string> Color;
    REFLECT(HairData, void, ID, HairModel, HairModelName, HairModelRoute, Color)
};

// A model that is a character by itself: every animal, and vehicles.
struct CarAndSpecialData {
    int32_t ID = 0;
    std::string CarAndSpecialModel, CarAndSpecialModelName, CarAndSpecialModelRoute;
    std::vector<std::string> CarAndSpecialModelColor; // "a1b2c3"; one of them by chance
    REFLECT(CarAndSpecialData, void, ID, CarAndSpecialModel, CarAndSpecialModelName, CarAndSpecialModelRoute,
            CarAndSpecialModelColor)
};

struct CarData {
    int32_t ID = 0;
    std::string Car, CarName;
    REFLECT(CarData, void, ID, Car, CarName)
};

struct QTEAnimationData {
    int32_t ID = 0;
    std::string QTEAnimationName, QTEAnimationRoute;
    REFLECT(QTEAnimationData, void, ID, QTEAnimationName, QTEAnimationRoute)
};

} // namespace game::Config
