#pragma once

#include "engine/object/Resources.h"
#include "engine/value/Pattern.h"
#include "tests/support/EngineTest.h"
#include "tools/checker/SourceFile.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

struct Slip {
    const char *file, *right, *wrong; // the end of the file's path; what stands there, and what in its place
    std::vector<std::string> complaints;
};

// A small project in which all is well, with sources below "src" and assets below "assets", and then one slip at a
// time.
class SlipsTest : public EngineTest {
protected:
    using Files = std::map<std::string, std::string>; // texts by path; in a table, "|" stands for a tab
    using Check = std::function<void(const std::vector<SourceFile> &sources)>;

    ~SlipsTest() override { std::filesystem::remove_all(_folder); }

    void expectNamed(const Files &sound, std::span<const Slip> slips, const Check &check) {
        EXPECT_EQ(run(sound, check), std::vector<std::string>());
        for (const Slip &slip : slips) {
            Files files = sound;
            const auto file =
                std::ranges::find_if(files, [&](const auto &one) { return one.first.ends_with(slip.file); });
            const std::size_t at = file->second.find(slip.right);
            ASSERT_NE(at, std::string::npos) << slip.right;
            file->second.replace(at, std::string_view(slip.right).size(), slip.wrong);
            EXPECT_EQ(run(files, check), slip.complaints) << slip.wrong;
        }
    }

private:
    // What the check says, without the folders of the file names.
    std::vector<std::string> run(const Files &files, const Check &check) {
        for (auto [name, text] : files) {
            if (name.ends_with(".tsv"))
                std::ranges::replace(text, '|', '\t');
            const std::filesystem::path path = _folder + "/" + name;
            std::filesystem::create_directories(path.parent_path());
            std::ofstream(path) << text;
        }
        engine::Resources::setFolders({_folder + "/assets"});
        check(SourceFile::below(_folder + "/src"));
        const engine::Pattern folders(_folder + "/([a-z]+/)*");
        std::vector<std::string> said = std::exchange(complaints, {});
        for (std::string &complaint : said)
            complaint = folders.replaceAll(complaint, "");
        return said;
    }

    std::string _folder = testing::TempDir() + "slips" + std::to_string(getpid());
};
