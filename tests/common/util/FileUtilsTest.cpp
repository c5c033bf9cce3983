/*
 * Builds a small tree of files below the data folder and checks how FileUtils finds, moves,
 * deletes and touches them. Each file contains its own relative path, so its text tells where it
 * came from after a move.
 */
#include "common/util/FileUtils.h"

#include "tests/common/core/ServiceWorld.h"

namespace Veskaran::Common {
namespace {

class FileUtilsTest : public ServiceWorld {
protected:
    using Names = std::vector<std::string>;

    FileUtilsTest() {
        for (const char* file : {"top.txt", "OldLogs/A.TXT", "logs/b.md", "logs/deep/c.txt"})
            Vantle::ReplaceFile(_root / file, file);
    }

    // Initialised after the ServiceWorld base and before the constructor's body, which already
    // writes into it.
    const std::filesystem::path _root = Vantle::DataFolder() / "tree";
};

TEST_F(FileUtilsTest, FindsFilesByPattern) {
    const std::pair<const char*, Names> cases[] = {{"logs/*.txt", {"OldLogs/A.TXT"}},
                                                   {"**/*.txt", {"OldLogs/A.TXT", "logs/deep/c.txt"}},
                                                   {"t?p", {"top.txt"}},
                                                   {"top.txt", {"top.txt"}},
                                                   {"top", {}}};
    for (const auto& [pattern, files] : cases)
        EXPECT_EQ(FileUtils::GlobFiles(_root, pattern), files) << pattern;
}

TEST_F(FileUtilsTest, MovesOverAFileOnlyWhenToldTo) {
    FileUtils::CleanDirectory(_root / "logs");
    // Puts an empty file in the way of the move.
    FileUtils::Touch(_root / "logs/top.txt");
    EXPECT_THROW(FileUtils::MoveFiles(_root, "*.txt", _root / "logs", false),
                 std::filesystem::filesystem_error);
    FileUtils::MoveFiles(_root, "*.txt", _root / "logs", true);
    FileUtils::DeleteFiles(_root / "OldLogs", "A.*");
    // Touching a file that exists must not empty it, as the text read below shows.
    FileUtils::Touch(_root / "logs/top.txt");
    EXPECT_EQ(FileUtils::GlobFiles(_root, "**"), Names{"logs/top.txt"});
    EXPECT_EQ(Vantle::ReadFile(_root / "logs/top.txt"), "top.txt");
}

TEST(FolderTest, IsBelowItsAncestorsOnly) {
    EXPECT_TRUE(FileUtils::IsSubDirectoryOf("/x/y/z", "/x"));
    // /xy merely shares its first letters, and /x/../y is really /y. A folder isn't below itself.
    for (const char* folder : {"/x", "/xy", "/x/../y", "/"})
        EXPECT_FALSE(FileUtils::IsSubDirectoryOf(folder, "/x")) << folder;
}

}  // namespace
}  // namespace Veskaran::Common
