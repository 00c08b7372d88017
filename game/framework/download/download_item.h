// Fetches one file into a folder, and takes an interrupted download up where it stopped: the bytes go into a partial
// file, whose length is all that there is to remember. Only a file of the announced size gets the final name. After a
// failure, which is logged, the item can be started again.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/store/http.h"
#include "engine/time/routine.h"

namespace ember {

class HttpDownloadItem {
 public:
  HttpDownloadItem(std::string url, std::filesystem::path folder);
  HttpDownloadItem(const HttpDownloadItem&) = delete;
  HttpDownloadItem& operator=(const HttpDownloadItem&) = delete;
  ~HttpDownloadItem() { Stop(routine_); }

  // Runs on HttpRequestSDK's object. The callback tells of success only. Nothing happens while it is running.
  void StartDownload(std::function<void()> callback);

  // From the server's answer to the end.
  bool isStartDownload() const { return routine_ && m_isStartDownload; }
  // From 0 to 1.
  float GetProcess() const;
  int64_t GetCurrentLength() const { return m_currentLength; }
  int64_t GetLength() const { return m_fileLength; }
  // What the last frame brought.
  int GetLengthOnceS() const { return m_lengthOnceS; }

 private:
  Routine Download(std::function<void()> callback);
  void Begin();
  void Ask(int64_t fromByte);
  // Answers whether the file has its final name now.
  bool Receive();
  void Accept(const HttpHead& head);
  bool Finish();

  std::string m_srcUrl;
  std::filesystem::path m_savePath, m_saveFilePath, m_tempSaveFilePath;
  int64_t m_currentLength = 0;
  int64_t m_fileLength = 0;
  int m_lengthOnceS = 0;
  bool m_isStartDownload = false;

  RoutineHandle routine_;
  std::unique_ptr<HttpTransfer> transfer_;
  int64_t askedFrom_ = 0;
  double lastNews_ = 0;
};

}  // namespace ember
