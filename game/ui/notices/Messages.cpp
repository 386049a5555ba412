// Popups with questions and notices: in the caller's own words, about money, and about the store.
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "engine/ui/Image.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/online/phone/SDKManager.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/notices/Question.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

// For steps that can't be undone: can only be confirmed after ten seconds.
class MessagePopUI : public Question {
  public:
    Ref<Text> countDown; // label of the confirm button

    void Refresh(const WinArgs& args) override {
        Question::Refresh(args);
        times = 10;
        ShowCountDown();
    }
    void OnUpdate() override {
        if (times <= 0) return;
        timer += Time::dt;
        if (timer <= 1) return;
        timer = 0;
        --times;
        ShowCountDown();
    }
    REFLECT(MessagePopUI, Question, countDown)

  private:
    void ShowCountDown() {
        confirm->interactable = times <= 0;
        countDown->text = Words("Equip035") + (times > 0 ? "(" + ToText(times) + "S)" : "");
    }
    float times = 0, timer = 0; // seconds left; seconds since `times` was last reduced
};
REGISTER_COMPONENT(MessagePopUI)

class MessageTwoPopUI : public Question {
  public:
    REFLECT(MessageTwoPopUI, Question)
};
REGISTER_COMPONENT(MessageTwoPopUI)

// The caller may name the buttons, too. The back key counts as Cancel. Without a `confirm` callback, only the
// cancel button is shown.
class UniversalPopWin : public Question {
  public:
    Ref<Text> cancelText, confirmText;

    void Refresh(const WinArgs& args) override {
        Question::Refresh(args);
        confirm->object->SetActive(static_cast<bool>(question.confirm));
        cancelText->text = question.cancelWord.empty() ? Words("Weapon011") : question.cancelWord;
        confirmText->text = question.confirmWord.empty() ? Words("CDK03") : question.confirmWord;
    }
    void OnPhysicalBack() override { CloseWithAnswer(question.cancel); }
    REFLECT(UniversalPopWin, Question, cancelText, confirmText)
};
REGISTER_COMPONENT(UniversalPopWin)

// ---- Questions about an amount of money ----

// The OK button calls the caller's callback, then closes the window.
class MoneyQuestion : public UIViewBase {
  public:
    Ref<Image> Money;
    std::vector<std::shared_ptr<Sprite>> MoneySprite;

    void Confirm() {
        if (const Action onOk = OkFunc) Guarded("an answer", this, onOk);
        CloseSelf();
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(MoneyQuestion, UIViewBase, Money, MoneySprite, Confirm)

  protected:
    void ShowMoney(int spriteIndex) { // shows the symbol of that kind of money
        if (spriteIndex >= 0 && static_cast<size_t>(spriteIndex) < MoneySprite.size())
            Money->sprite = MoneySprite[static_cast<size_t>(spriteIndex)];
    }
    Action OkFunc;
};

class GeneralPaymentWindowUI : public MoneyQuestion {
  public:
    Ref<Text> MainText, SecondText, ConfirmTip, MoneyText, OkText;
    Ref<SceneObject> MoneyGo;

    void Refresh(const WinArgs& args) override {
        MoneyQuestion::Refresh(args);
        const auto question = args.As<PriceQuestionArgs>();
        MainText->text = question.text;
        SecondText->text = question.title;
        MoneyText->text = question.amount ? Grouped(*question.amount) : "";
        MoneyGo->SetActive(question.amount.has_value());
        ShowMoney(question.money);
        ConfirmTip->text = question.hint;
        OkText->text = question.okWord.empty() ? Words("Equip035") : question.okWord;
        OkFunc = question.ok;
    }
    REFLECT(GeneralPaymentWindowUI, MoneyQuestion, MainText, SecondText, ConfirmTip, MoneyText, OkText,
            MoneyGo)
};
REGISTER_COMPONENT(GeneralPaymentWindowUI)

class GeneralPopWindow : public MoneyQuestion {
  public:
    Ref<Text> contentValue, title, MoneyCount;

    void Refresh(const WinArgs& args) override {
        MoneyQuestion::Refresh(args);
        const auto question = args.As<PriceQuestionArgs>();
        contentValue->text = question.text;
        title->text = question.title;
        ShowMoney(question.money);
        MoneyCount->text = question.amount ? Grouped(*question.amount) : "";
        OkFunc = question.ok;
    }
    REFLECT(GeneralPopWindow, MoneyQuestion, contentValue, title, MoneyCount)
};
REGISTER_COMPONENT(GeneralPopWindow)

// ---- Leaving the game, updates and subscriptions ----

class ExitGamePopWindow : public UIViewBase {
  public:
    void Exit() { GamePlay::Instance()->ExitGame(); }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(ExitGamePopWindow, UIViewBase, Exit)
};
REGISTER_COMPONENT(ExitGamePopWindow)

// Shown if this version is too old to play. The player can only go to the store.
class MainTipsPopUI : public UIViewBase {
  public:
    void GoUpdate() { SDKManager::Instance().MyCommonSDK.OpenAPPStore(); }
    void OnPhysicalBack() override {}
    REFLECT(MainTipsPopUI, UIViewBase, GoUpdate)
};
REGISTER_COMPONENT(MainTipsPopUI)

// Leads to the web page on which players cancel a subscription. `args[1]` is the product.
class SubscriptionTips : public UIViewBase {
  public:
    Ref<Text> TipText, HudText;

    void GoWeb() {
        Application::OpenAddress(Settings::Text("store.subscriptions"));
        Close();
    }
    void Close() {
        EventCenter::Dispatch(ConstKey::Event_CheckSubState);
        CloseSelf();
    }
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        PremiumName.clear();
        if (args.size() > 1) sku = args.Text(1);
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(SubscriptionTips, UIViewBase, TipText, HudText, GoWeb, Close)

  private:
    std::string sku, PremiumName; // the subscription; nothing reads them
};
REGISTER_COMPONENT(SubscriptionTips)

// Offers an update before the main screen opens. This isn't a window of `UIController`: it lies on the canvas
// and is shown directly.
class VersionUpdateWindowUI : public Component {
  public:
    void Cancel() { // continues without the update
        UIController::Instance().SwichUIGameStation(GameStation::UI);
        GamePlay::Instance()->ShowMain();
        object->SetActive(false);
    }
    void Update() { Application::OpenAddress(Settings::Text("store.page")); }
    REFLECT(VersionUpdateWindowUI, Component, Cancel, Update)
};
REGISTER_COMPONENT(VersionUpdateWindowUI)

} // namespace
} // namespace game
