// The first screen: its button logs in, and when no role is stored it asks for a name.
#pragma once

#include <optional>
#include <string>

#include "engine/time/task.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "game/framework/screen.h"

namespace ember {

struct LoginPanelView {
  Ref<Object> serverPart, LoginPart, RegisterPart, Namepart;
  Ref<Button> EnterGame, Gonggao_Button, RandomNameBtn, NameOKBtn;
  Ref<InputField> InputUserName;

  template <class V>
  void Fields(V& v) {
    v("serverPart", serverPart);
    v("LoginPart", LoginPart);
    v("RegisterPart", RegisterPart);
    v("Namepart", Namepart);
    v("EnterGame", EnterGame);
    v("Gonggao_Button", Gonggao_Button);
    v("RandomNameBtn", RandomNameBtn);
    v("NameOKBtn", NameOKBtn);
    v("InputUserName", InputUserName);
  }
};

class LoginView : public BaseUIView<LoginPanelView> {
 public:
  // Makes a new player of this name, which it does not check. It needs no screen.
  static Task<> CreateRole(std::string name);

  void OnInit() override;
  void OnShow() override;
  void ShowNameStep();

 private:
  bool IsBusy() const { return underWay_ && !underWay_->IsDone(); }
  void Enter();
  void ProposeName();
  void AcceptName();

  std::optional<Task<>> underWay_;  // the last login or role creation
};

}  // namespace ember
