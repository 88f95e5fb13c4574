/*
 * Builds a small track with one mistake in it and checks that the message starts with the line of
 * that mistake.
 */
using Xunit;

public sealed class ScoreTests
{
    [Theory]
    [InlineData("tempo", "order A", "chords | C", "line 1: ")]
    [InlineData("tempo 84,5", "order A", "chords | C", "line 1: ")]
    [InlineData("beats 3.5", "order A", "chords | C", "line 1: ")]
    [InlineData("beats 0", "order A", "chords | C", "line 1: ")]
    [InlineData("tempo 120", "order A B", "chords | C", "line 2: ")]
    [InlineData("tempo 120", "order A+1.5", "chords | C", "line 2: ")]
    [InlineData("tempo 120", "order A", "chords | C | Cheese", "line 5: ")]
    [InlineData("tempo 120", "order A", "chords | C | | C", "line 5: ")]
    [InlineData("tempo 120", "order A", "chords | C | C/Em", "line 5: ")]
    public void A_mistake_is_told_at_its_own_line(string tempo, string order, string chords, string line)
    {
        string[] track = [tempo, order, "part tune flute", "[A]", chords, "tune | 1"];
        Assert.StartsWith(line, Assert.Throws<FormatException>(() => new Score(track)).Message);
    }
}
