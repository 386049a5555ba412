// Questions and notices in the caller's own words, and those of the store.
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "engine/ui/Image.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/Grouped.h"
#include "game/core/LanguageController.h"
#include "game/online/phone/SDKManager.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/notices/Question.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

// Can only be confirmed after ten seconds: for what can't be taken back.
// [0] title, [1] text, [2] what Confirm does, [3] what Cancel does
class MessagePopUI : public Question {
  public:
    Ref<Text> countDown; // on the confirm button

    void Refresh(const WinArgs& args) override {
        Question::Refresh(args);
        Ask(args, 2, 3);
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
    float times = 0, timer = 0; // seconds left; since the last whole one
};
REGISTER_COMPONENT(MessagePopUI)

// [0] title, [1] text, [2] what Cancel does, [3] what Confirm does
class MessageTwoPopUI : public Question {
  public:
    void Refresh(const WinArgs& args) override {
        Question::Refresh(args);
        Ask(args, 3, 2);
    }
    REFLECT(MessageTwoPopUI, Question)
};
REGISTER_COMPONENT(MessageTwoPopUI)

// ---- With an amount of money ----

// OK does what the caller said, then closes.
class MoneyQuestion : public UIViewBase {
  public:
    Ref<UIBtnBase> OKButton, CencelButton;
    Ref<Image> Money;
    std::vector<std::shared_ptr<Sprite>> MoneySprite;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        OKButton->AddListener([this] {
            if (const Action standing = OkFunc) Guarded("an answer", this, standing);
            CloseSelf();
        });
        CencelButton->AddListener([this] { CloseSelf(); });
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(MoneyQuestion, UIViewBase, OKButton, CencelButton, Money, MoneySprite)

  protected:
    static std::string Amount(const WinArgs& args, size_t at) {
        if (at >= args.size()) return {};
        if (const int* number = args[at].As<int>()) return Grouped(*number);
        if (const int64_t* number = args[at].As<int64_t>()) return Grouped(*number);
        return args.Text(at);
    }
    void ShowMoney(const WinArgs& args, size_t kind) {
        const int* index = args.Get<int>(kind);
        if (index && *index >= 0 && static_cast<size_t>(*index) < MoneySprite.size())
            Money->sprite = MoneySprite[static_cast<size_t>(*index)];
    }
    Action OkFunc;
};

// [0] text, [1] a second one, [2] amount or none, [3] of which money, [4] a hint, [5] the word on OK, [6]
// what OK does
class GeneralPaymentWindowUI : public MoneyQuestion {
  public:
    Ref<Text> MainText, SecondText, ConfirmTip, MoneyText, OkText;
    Ref<SceneObject> MoneyGo;

    void Refresh(const WinArgs& args) override {
        MoneyQuestion::Refresh(args);
        MainText->text = args.Text(0);
        SecondText->text = args.Text(1);
        MoneyText->text = Amount(args, 2);
        MoneyGo->SetActive(!MoneyText->text.empty());
        ShowMoney(args, 3);
        ConfirmTip->text = args.Text(4);
        const std::string ok = args.Text(5);
        OkText->text = ok.empty() ? Words("Equip035") : ok;
        OkFunc = args.Callback(6);
    }
    REFLECT(GeneralPaymentWindowUI, MoneyQuestion, MainText, SecondText, ConfirmTip, MoneyText, OkText,
            MoneyGo)
};
REGISTER_COMPONENT(GeneralPaymentWindowUI)

// [0] text, [1] title, [2] of which money, [3] amount, [4] what OK does
class GeneralPopWindow : public MoneyQuestion {
  public:
    Ref<Text> contentValue, title, MoneyCount;

    void Refresh(const WinArgs& args) override {
        MoneyQuestion::Refresh(args);
        contentValue->text = args.Text(0);
        title->text = args.Text(1);
        ShowMoney(args, 2);
        MoneyCount->text = Amount(args, 3);
        OkFunc = args.Callback(4);
    }
    REFLECT(GeneralPopWindow, MoneyQuestion, contentValue, title, MoneyCount)
};
REGISTER_COMPONENT(GeneralPopWindow)

// ---- Without arguments ----

class ExitGamePopWindow : public UIViewBase {
  public:
    Ref<UIBtnBase> ExitButton, CancelButton;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        ExitButton->AddListener([] { GamePlay::Instance()->ExitGame(); });
        CancelButton->AddListener([this] { CloseSelf(); });
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(ExitGamePopWindow, UIViewBase, ExitButton, CancelButton)
};
REGISTER_COMPONENT(ExitGamePopWindow)

// This version no longer plays: the way to the store is the only one.
class MainTipsPopUI : public UIViewBase {
  public:
    Ref<UIBtnBase> GoUpdateBtn;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        GoUpdateBtn->AddListener([] { SDKManager::Instance().MyCommonSDK.OpenAPPStore(); });
    }
    void OnPhysicalBack() override {}
    REFLECT(MainTipsPopUI, UIViewBase, GoUpdateBtn)
};
REGISTER_COMPONENT(MainTipsPopUI)

// Where a subscription is ended. [1] its product
class SubscriptionTips : public UIViewBase {
  public:
    Ref<UIBtnBase> GoWebBtn, BackBtn;
    Ref<Text> TipText, HudText;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        GoWebBtn->AddListener([this] {
            Application::OpenAddress(Settings::Text("store.subscriptions"));
            Close();
        });
        BackBtn->AddListener([this] { Close(); });
    }
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        PremiumName.clear();
        if (args.size() > 1) sku = args.Text(1);
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(SubscriptionTips, UIViewBase, GoWebBtn, BackBtn, TipText, HudText)

  private:
    void Close() {
        EventCenter::Dispatch(ConstKey::Event_CheckSubState);
        CloseSelf();
    }
    std::string sku, PremiumName;
};
REGISTER_COMPONENT(SubscriptionTips)

// A new version, before the main screen has come. No window: it stands on the canvas and is shown directly.
class VersionUpdateWindowUI : public Component {
  public:
    Ref<UIBtnBase> cancelBtn, updateBtn;

    void OnStarted() override {
        cancelBtn->AddListener([this] {
            UIController::Instance().SwichUIGameStation(GameStation::UI);
            GamePlay::Instance()->ShowMain();
            object->SetActive(false);
        });
        updateBtn->AddListener([] { Application::OpenAddress(Settings::Text("store.page")); });
    }
    REFLECT(VersionUpdateWindowUI, Component, cancelBtn, updateBtn)
};
REGISTER_COMPONENT(VersionUpdateWindowUI)

} // namespace
} // namespace game
