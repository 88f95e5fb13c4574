/*
 * Checks that command-line words are sorted into flags, options with a value and plain words, and
 * that bad ones throw a FormatException.
 */
using Xunit;

public sealed class BakerOptionsTests
{
    [Fact]
    public void An_option_that_does_not_exist_is_refused_and_swallows_no_word()
    {
        Options options = Read("knight", "--cell", "96", "--silhouette", "mage");
        Assert.Equal(["knight", "mage"], options.Words);
        Assert.Equal((true, "96"), (options.Has("--silhouette"), options.Value("--cell")));
        // The misspelt flag must not pass as a plain word.
        Assert.Contains("--silhouete", Assert.Throws<FormatException>(() => Read("--silhouete", "knight")).Message);
        Assert.Contains("--cell", Assert.Throws<FormatException>(() => Read("knight", "--cell")).Message);
    }

    static Options Read(params string[] args) => new(args, ["--silhouette"], "--cell");
}
