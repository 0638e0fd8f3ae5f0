/*
 * Checks CommandLine through a helper that registers one option of each kind, reads a list of
 * arguments and returns the filled fields. One test looks at the values of a good line, the other
 * at the messages thrown for bad ones.
 */
#include "base/CommandLine.h"

#include <gmock/gmock.h>

#include <stdexcept>

namespace vorlan {
namespace {

// The initial values show which fields were left alone: Port is still 7350 when --port isn't
// given.
struct Options {
    std::string Name = "ruin";
    int Frames = 5;
    double Rate = 1;
    uint16_t Port = 7350;
    bool IsLoud = false;
    std::vector<std::string> Words;
};

Options Read(std::vector<std::string> arguments) {
    Options options;
    // The options hold references to the fields, so the fields must live until the reading is
    // done.
    CommandLine line("help");
    line.Text("--name", options.Name);
    line.Number("--frames", options.Frames);
    line.Number("--rate", options.Rate, 0.5, 10);
    line.Number("--port", options.Port);
    line.Flag("--loud", options.IsLoud);
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    // The span form reads every pointer it gets. The form with a count would skip the first one as
    // the program's name.
    options.Words = line.Read(pointers, 0, 2);
    return options;
}

// The first --loud is the value of --name, and only the second one sets the flag.
TEST(CommandLine, FillsTheFieldsOfItsOptions) {
    const Options options = Read({"one", "--frames", "300", "--name", "--loud", "two", "--loud", "--rate", "2.5"});
    EXPECT_EQ(options.Name, "--loud");
    EXPECT_EQ(options.Frames, 300);
    EXPECT_EQ(options.Rate, 2.5);
    EXPECT_EQ(options.Port, 7350);
    EXPECT_TRUE(options.IsLoud);
    EXPECT_THAT(options.Words, testing::ElementsAre("one", "two"));
}

// Each kind of bad number fails in its own way. "12x" leaves a rest after 12, 2147483648 is one
// more than an int holds, and "nan" parses well but fails the comparison with the limits, which is
// written so that it must hold to pass.
TEST(CommandLine, SaysWhatIsWrong) {
    const struct {
        std::vector<std::string> Arguments;
        const char* Message;
    } cases[] = {
        {{"--frames", "x"}, "--frames takes a number from 0 to 2147483647, not \"x\""},
        {{"--frames", "12x"}, "--frames takes a number"},
        {{"--frames", ""}, "--frames takes a number"},
        {{"--frames", "-1"}, "--frames takes a number"},
        {{"--frames", "2147483648"}, "--frames takes a number"},
        {{"--rate", "nan"}, "--rate takes a number"},
        {{"--port", "65536"}, "--port takes a number from 0 to 65535, not \"65536\""},
        {{"--frames"}, "--frames needs a value; --help tells the options"},
        {{"--frame", "3"}, "there is no option --frame; --help tells the options"},
        {{"one", "two", "three"}, "there is no option three"},
    };
    // Compares beginnings, so a case may leave out the limits or the hint at the end.
    for (const auto& each : cases)
        EXPECT_THAT([&] { Read(each.Arguments); },
            testing::ThrowsMessage<std::invalid_argument>(testing::StartsWith(each.Message)));
}

}  // namespace
}  // namespace vorlan
