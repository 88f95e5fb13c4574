/*
 * Checks how the command line becomes Options. Good arguments give an object and code 0, wrong
 * ones give null, code 2 and a text that says what is wrong before it lists the options.
 */
using Xunit;

public sealed class OptionsTests
{
    [Fact]
    public void All_options_are_read()
    {
        // The value "-7" begins with a dash and is still taken as the seed, whereas "--quick"
        // after "--demo" counts as a missing value in the test of wrong options.
        Options options = Options.Parse(
            [
                "--seed",
                "-7",
                "--size",
                "300x400",
                "--locale",
                "en",
                "--developer",
                "--quick",
                "--check",
                "--data",
                "a b",
                "--screen",
                "mail",
                "--demo",
                "x.demo",
                "--server",
                "http://localhost:5080",
                "--lessons",
                "--news",
            ],
            out int code
        );
        Assert.Equal(0, code);
        // The size "300x400" is read as width and height, in this order.
        Assert.Equal((-7, (300, 400), "en"), (options.Seed, options.Size, options.Locale));
        Assert.True(options.IsDeveloper && options.IsQuick && options.OnlyChecks);
        Assert.Equal(("a b", "http://localhost:5080"), (options.Data, options.Server));
        Assert.Equal(("mail", "x.demo"), (options.Screen, options.Demo));
        Assert.True(options.HasLessons && options.HasNews);
    }

    /// <summary>
    /// Given alone, --quick is accepted but has no effect. In the test above it holds, next to
    /// --demo and --check.
    /// </summary>
    [Fact]
    public void Nobody_plays_by_hand_without_sound() => Assert.False(Options.Parse(["--quick"], out _).IsQuick);

    [Theory]
    [InlineData("There is no option --colour.", "--colour", "red")]
    [InlineData("There is no option play.", "play")]
    [InlineData("There is no option --de.", "--de", "x")]
    [InlineData("--seed needs a value.", "--seed")]
    [InlineData("--demo needs a value.", "--demo", "--quick")]
    [InlineData("--seed can't be \"many\".", "--seed", "many")]
    [InlineData("--size can't be \"540\".", "--size", "540")]
    [InlineData("--size can't be \"0x0\".", "--size", "0x0")]
    [InlineData("--locale can't be \"x\".", "--locale", "x")]
    public void A_wrong_option_gets_one_line_and_the_list(string line, params string[] arguments)
    {
        using var said = new StringWriter();
        // The text goes to the writer that is passed in, so the test can read it.
        Assert.Null(Options.Parse(arguments, out int code, said));
        Assert.Equal(2, code);
        // The list follows directly on the next line and begins with --demo.
        Assert.StartsWith(line + Environment.NewLine + "--demo FILE", said.ToString());
    }
}
