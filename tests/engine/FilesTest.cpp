#include <gtest/gtest.h>

#include "engine/Files.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "TempFolder.h"
#include "base/Log.h"

TEST(Preferences, SurviveAKillRightAfterAFlush) {
    TempFolder folder;
    pid_t child = fork();
    if (child == 0) {
        Files::SetDataFolder(folder.Path);
        Preferences::Set("SaveOptions", "{\"GuestID\":\"G1\"}");
        Preferences::Set("empty", "");
        Preferences::Flush();
        Preferences::Set("SaveOptions", "never flushed");
        kill(getpid(), SIGKILL);
    }
    waitpid(child, nullptr, 0);
    Files::SetDataFolder(folder.Path);
    EXPECT_EQ(Preferences::Get("SaveOptions"), "{\"GuestID\":\"G1\"}");
    EXPECT_TRUE(Preferences::Has("empty"));
    EXPECT_EQ(Preferences::Get("other", "none"), "none");
}

TEST(Files, WriteFirstKeepsWhatIsThere) {
    TempFolder folder;
    EXPECT_EQ(Files::WriteFirst(folder.Path + "/guest", "ann"), "ann");
    EXPECT_EQ(Files::WriteFirst(folder.Path + "/guest", "ben"), "ann");
    EXPECT_EQ(Files::List(folder.Path).size(), 1u);
    Files::Write(folder.Path + "/guest", "");  // a failed copy leaves such an empty file
    EXPECT_EQ(Files::WriteFirst(folder.Path + "/guest", "ben"), "ben");
}

TEST(Preferences, KeepTheTextOfABrokenFile) {
    TempFolder folder;
    Files::Write(folder.Path + "/preferences.json", "{\"SaveOptions\":\"gone wro");
    Files::SetDataFolder(folder.Path);
    EXPECT_FALSE(Preferences::Has("SaveOptions"));
    Preferences::Set("a", "b");
    EXPECT_TRUE(Preferences::Flush());
    EXPECT_EQ(Files::Read(folder.Path + "/preferences.json.broken"), "{\"SaveOptions\":\"gone wro");
}

TEST(Preferences, FallBackToTheFileBeforeABrokenOne) {
    TempFolder folder;
    Files::SetDataFolder(folder.Path);
    for (const char* value : {"1", "2"}) {
        Preferences::Set("Guest", value);
        EXPECT_TRUE(Preferences::Flush());
        Files::SetDataFolder(folder.Path);  // forgets what is in memory, as after a start
    }
    Files::Write(folder.Path + "/preferences.json", "");
    EXPECT_EQ(Preferences::Get("Guest"), "1");
}

TEST(Files, WriteWholeFilesOrNothing) {
    TempFolder folder;
    std::string path = folder.Path + "/new/folder/file", bytes(100000, '\0');
    EXPECT_TRUE(Files::Write(path, bytes));
    EXPECT_EQ(Files::Read(path), bytes);
    EXPECT_FALSE(Files::Write(path + "/below a file", "x"));
    EXPECT_EQ(Files::List(folder.Path + "/new/folder"), std::vector<std::string>{"file"});
    EXPECT_FALSE(Files::Read(folder.Path + "/absent"));
}

TEST(Files, ALogStaysShortAndKeepsItsLastLines) {
    TempFolder folder;
    const std::string path = folder.Path + "/logs/game.log";
    for (int line = 0; line < 1000; ++line) {
        ASSERT_TRUE(Files::Append(path, "line " + std::to_string(line) + "\n", 500));
        ASSERT_LE(Files::Read(path)->size(), 1000u);
    }
    EXPECT_TRUE(Files::Read(path)->ends_with("line 998\nline 999\n"));
}

TEST(Files, AFileThatCannotBeWrittenIsLoggedOnce) {
    TempFolder folder;
    int warnings = 0;
    const int sink = AddLogSink([&](LogLevel, std::string_view) { ++warnings; });
    const std::string barn = folder.Path + "/barn", hay = barn + "/hay";
    for (int i = 0; i < 2; ++i) {
        Files::Write(barn, "");  // a file in the place of the folder
        for (int attempt = 0; attempt < 3; ++attempt) EXPECT_FALSE(Files::Write(hay, "x"));
        EXPECT_EQ(warnings, i + 1);
        Files::Remove(barn);
        EXPECT_TRUE(Files::Write(hay, "x"));
        Files::Remove(hay);
        rmdir(barn.c_str());
    }
    RemoveLogSink(sink);
}
