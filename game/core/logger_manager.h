// Copies the log into a file of the data folder, so that a player's device keeps a record of what happened.
#pragma once

#include <string>
#include <string_view>

#include "engine/object/component.h"

namespace ember {

// Only sets the writer up: that goes on to the end of the process, also without this object.
class LoggerManager : public Component {
 public:
  void OnCreated() override;
  // The whole file, or why it cannot be read.
  std::string ReadLogFile() const;

  EMBER_FIELDS(TAG, saveLogPath, isDebug, maxCount)

  std::string TAG = "Log";  // only messages that contain it are written
  std::string saveLogPath;  // empty: LogSaveFiles/_Log.txt in the data folder
  bool isDebug = true;      // log the file's path
  int maxCount = 1;         // so many entries are written together
};

// The log, with the time in front.
namespace DebugWrapper {

void Log(std::string_view info);
void LogWarning(std::string_view info);
void LogError(std::string_view info);
// Calendar seconds as local "yyyy-MM-dd HH:mm:ss:ffff", and the day alone.
std::string TimeFormat(double time);
std::string TimeDay(double time);

}  // namespace DebugWrapper
}  // namespace ember
