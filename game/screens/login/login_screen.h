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

  EMBER_FIELDS(serverPart, LoginPart, RegisterPart, Namepart, EnterGame, Gonggao_Button, RandomNameBtn, NameOKBtn,
               InputUserName)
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
