#pragma once
#include <string>
#include <string_view>

#include "Ground.h"

namespace engine {
class Vector2;
class Vector3;
}  // namespace engine

/// Numbers, times and names as the player reads them.
namespace brelm::BrelmTools {

// ---- Rounding to `x` decimals

/// Halves go to the even neighbour. The result has single precision.
double Round(double v, int x);
/// Away from zero, towards zero, and: away from zero unless the first digit that goes is 0. They work on the decimal
/// digits of the number.
double Ceiling(double v, int x);
double Floor(double v, int x);
double SeeDownUp(double v, int x);

// ---- Amounts, in groups of ten thousand

/// With about 4 or 8 digits, as asked; with another `digit` as it is.
std::string GetNumFormatVaule(double num, int digit);
std::string SetFourDigitNumValue(double num);
std::string SetEightDigitNumValue(double num);
/// The units 10^4, 10^8 and 10^12.
std::string wanStr();
std::string yiStr();
std::string zhaoStr();
/// 0 to 10 in words; empty for others.
std::string GetChineseNumeric(int num);

// ---- Times

/// "1h1m1s", days alone from 100 hours on. The units are the player's words or plain letters.
std::string GetTimeFormatStr(int second, bool isChinese);
/// "01:02:05"
std::string GetTimeHHMMSSStr(int second);
/// At least two digits.
std::string AddZeroToNum(int num);

// ---- Texts

/// The length as limits of names count it: 2 for everything beyond ASCII.
int GetCharacterCount(std::string_view str);
bool IsContainChinese(std::string_view str);
/// The text as a link for labels; without an address just the text.
std::string GetHyperlinkText(const std::string& url, const std::string& text);
/// Every byte as "%xx".
std::string UrlEncode(std::string_view str);
/// Only what an address cannot hold. `needToUpper` raises all letters, those of the text too: a signature expects it.
std::string UrlEncode_New(std::string_view str, bool needToUpper);
/// "fx_hit" of "Effects/fx_hit.bytes".
std::string GetFieldName(std::string_view path);
/// Normal maps, known by "_N." in their names, hold no colours.
bool IsLinearTex(std::string_view texName);

// ---- Lists as vectors; a list that is too long gives zero

Vector2 ListToVect2(const List<int>& list);
/// Wants exactly two numbers.
Vector2 ListToVect2(const List<float>& list);
Vector3 ListToVector3(const List<int>& list);
Vector3 ListToVector3(const List<float>& list);

}  // namespace brelm::BrelmTools
