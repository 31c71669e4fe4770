#pragma once
#include "Ground.h"

namespace engine {
class ScriptTable;
class SceneObject;
class Texture;
class Transform;
class UiPanel;
class Vector2;
class Vector3;
enum class TreeStatus;
}  // namespace engine

namespace brelm {

class BaseSceneTrigger;
class BaseUIViewComponent;
class FriendData;
class UIEventData;

/// The signatures by which the system calls functions of the scripts: `Delegate<CLuaDelegates::i_i_b>`.
///
/// The names abbreviate the parameters in their order and, last, the result, `v` for none: `i` int, `l` 64-bit int, `f`
/// float, `b` bool, `s` text, `o` any object, `ltb` table, `go` scene object, `trans` or `t` transform, `edata` event
/// of a widget. They do so only roughly; what counts is what stands here.
namespace CLuaDelegates {

using Text = const std::string&;
using Bytes = const std::string&;
using Any = const Ptr<Object>&;
using Table = const Ptr<ScriptTable>&;
using Scene = const Ptr<SceneObject>&;
using Trans = const Ptr<Transform>&;
using Event = const Ptr<UIEventData>&;
using View = const Ptr<BaseUIViewComponent>&;

// ---- No result
using v_v = void();
using f_v = void(float);
using i_v = void(int);
using b_v = void(bool);
using s_v = void(Text);
using o_v = void(Any);
using o_o_v = void(Any, Any);
using o_i_v = void(Any, int);
using o_f_v = void(Any, float);
using o_go_o_v = void(Any, Scene, Any);
using o_i_o_v = void(Any, int, Any);
using o_baseUIvc_v = void(Any, View);
using acview_v = void(View);
using go_v = void(Scene);
using go_i_v = void(Scene, int);
using go_i_i = void(Scene, int, int);
using go_i_i_ = void(Scene, int, Table);
using go_v2_v = void(Scene, const Vector2&);
using go_edata_v = void(Scene, Event);
using go_b_edata_v = void(Scene, bool, Event);
using go_v2_edata_v = void(Scene, const Vector2&, Event);
using trans_i_v = void(Trans, int);
using trans_i_i_v = void(Trans, int, int);
using trans_i_i_s_v = void(Trans, int, int, Text);
using trans_i_ltb = void(Trans, int, Table);
using trans_i_edata_v = void(Trans, int, Event);
using trans_i_b_edata_v = void(Trans, int, bool, Event);
using t_i_v2_edata_v = void(Trans, int, const Vector2&, Event);
using i_i_v = void(int, int);
using i_i_i_v = void(int, int, int);
using i_i_i_i_v = void(int, int, int, int);
using i_i_i_i_i_i_v = void(int, int, int, int, int, int);
using i_b_v = void(int, bool);
using i_i_b_v = void(int, int, bool);
using i_l_v = void(int, int64_t);
/// Command, sequence, error code, success, content.
using i_i_i_b_byteArr_v = void(int, int, int, bool, Bytes);
/// Number of the event type and its two parameters.
using eet_o_o_v = void(uint32_t, Any, Any);
using byteArr_int_v = void(Bytes, int);
using byteArr_str_v = void(Bytes, Text, Text);
using s_tex = void(Text, const Ptr<Texture>&);
using ltb_v = void(Table);
using ltb_b_v = void(Table, bool);
using ltb_i_v = void(Table, int);
using ltb_o_v = void(Table, Any);
using ltb_s_v = void(Table, Text);
using ltb_s_b_v = void(Table, Text, bool);
using ltb_s_ltb_v = void(Table, Text, Table);
using ltb_f_v3_v = void(Table, float, const Vector3&);
using v_i_s = void(int, Text);
using v_s_s = void(Text, Text);
using v_s_s_s = void(Text, Text, Text);
using v_s_i_i = void(Text, int, int);
using v_s_i_s = void(Text, int, Text);
using v_s_s_i = void(Text, Text, int);
using v_s_i_i_s = void(Text, int, int, Text);
using v_s_i_i_b_o = void(Text, int, int, bool, Any);
using v_i_i_o = void(int, int, Any);
using v_i_i_ltb = void(int, int, Table);
using v_list = void(const List<std::string>&);
using ReqFriendDataSuc = void(const List<Ptr<FriendData>>&);
using panel_v = void(const Ptr<UiPanel>&);

// ---- A bool
using v_b = bool();
using i_b = bool(int);
using i_i_b = bool(int, int);
using i_i_i_b = bool(int, int, int);
using i_i_l_b = bool(int, int, int64_t);
using o_b = bool(Any);
using ltb_b = bool(Table);
using ltb_i_b = bool(Table, int);
using ltb_l_b = bool(Table, int64_t);
using ltb_s_b = bool(Table, Text);
using o_bst_o_o_o_i_b = bool(Any, const Ptr<BaseSceneTrigger>&, Any, Any, Any, int);

// ---- An int
using v_i = int();
using i_i = int(int);
using i_i_i = int(int, int);
using i_i_b_i = int(int, int, bool);
using l_i = int(int64_t);
using s_i = int(Text);
using s_i_o_i = int(Text, int, Any);
using ltb_i = int(Table);
using ltb_i_i = int(Table, int);
using ltb_l_i = int(Table, int64_t);
using ltb_f_b_i = int(Table, float, bool);
using ltb_ltb_b_i = int(Table, Table, bool);

// ---- Something else
using v_l = int64_t();
using ltb_o_o_b_l = int64_t(Table, Any, Any, bool);
using s_f = float(Text);
/// Characters are UTF-16 units.
using s_i_c_c = char16_t(Text, int, char16_t);
using v_o = Ptr<Object>();
using o_o = Ptr<Object>(Any);
using i_o = Ptr<Object>(int);
using i_i_o = Ptr<Object>(int, int);
using i_l_o = Ptr<Object>(int, int64_t);
using ltb_o = Ptr<Object>(Table);
using ltb_i_o = Ptr<Object>(Table, int);
using ltb_i_intArray = Ptr<Object>(Table, int, const List<int>&);
using i_s = std::string(int);
using s_s = std::string(Text);
using ltb_str = std::string(Table);
using v_ltb = Ptr<ScriptTable>();
using ltb_ltb = Ptr<ScriptTable>(Table);
using b_ltb = Ptr<ScriptTable>(Bytes);
/// What a card is created from, and a text.
using ccp_s_ltb = Ptr<ScriptTable>(Any, Text);
using v_ts = TreeStatus();

// ---- A callback, made from the script's function that is passed
using o_a = Delegate<v_v>(Any);
using o_ai = Delegate<i_v>(Any);
using o_fib = Delegate<i_b>(Any);
using o_clic = Delegate<trans_i_edata_v>(Any);
using o_iic = Delegate<trans_i_i_v>(Any);
using o_sic = Delegate<trans_i_b_edata_v>(Any);
using wt_o = Delegate<s_tex>(Any);

}  // namespace CLuaDelegates
}  // namespace brelm
