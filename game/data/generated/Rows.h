// Row types of the generated tables. They say how characters and props look, and which animation clips exist.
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
    std::string Model; // "1_4": IDs in CombinationData, of which a random one is used
    std::string ModelName;
    REFLECT(AIModelData, void, ID, Model, ModelName)
};

struct AIGoodsData {
    int32_t ID = 0;
    std::string Model, ModelName, ModelType, ModelRoute;
    REFLECT(AIGoodsData, void, ID, Model, ModelName, ModelType, ModelRoute)
};

// An animation clip. If several rows have the same name, the first one counts.
struct AnimationData {
    int32_t ID = 0;
    std::string Animation, AnimationName, AnimationBelong, AnimationType, AnimationSexuality, AnimationRoute;
    REFLECT(AnimationData, void, ID, Animation, AnimationName, AnimationBelong, AnimationType,
            AnimationSexuality, AnimationRoute)
};

// The template of a kind of prop. If several rows are for the same kind, the last one counts.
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

// The IDs start at 0 and have no gaps.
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
    std::string Sexuality; // "男" = male figure, anything else = female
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

// A character's complete model, without separate clothes: all animals, and vehicles.
struct CarAndSpecialData {
    int32_t ID = 0;
    std::string CarAndSpecialModel, CarAndSpecialModelName, CarAndSpecialModelRoute;
    std::vector<std::string> CarAndSpecialModelColor; // such as "a1b2c3"; a random one is used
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
