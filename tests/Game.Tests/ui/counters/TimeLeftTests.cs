/*
 * Checks how remaining time is put into words: at most two units, rounded up, in the language that
 * is set. The driver supplies the texts that TimeLeft and Format read.
 */
using Engine;
using Xunit;

public sealed class TimeLeftTests : IDisposable
{
    const long Second = 1000,
        Minute = 60 * Second,
        Hour = 60 * Minute,
        Day = 24 * Hour;

    readonly GameDriver _driver = GameDriver.Start("dim", language: "en");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The smaller part is rounded up and carried: one millisecond past 5 d 6 h gives 7 h, and one
    /// short of a day gives 1 d, not 23 h 60 min. Time that has run out reads 0 s.
    /// </summary>
    [Theory]
    [InlineData(5 * Day + 6 * Hour + 1, "5 d 7 h")]
    [InlineData(5 * Day, "5 d")]
    [InlineData(Day - 1, "1 d")]
    [InlineData(12 * Hour + 43 * Minute + Second, "12 h 44 min")]
    [InlineData(Hour, "1 h")]
    [InlineData(Hour - Second, "59 min 59 s")]
    [InlineData(3 * Minute, "3 min")]
    [InlineData(1, "1 s")]
    [InlineData(-Day, "0 s")]
    public void Two_parts_tell_it_and_none_of_them_is_0(long milliseconds, string told) =>
        Assert.Equal(told, $"{new TimeLeft(milliseconds)}");

    [Fact]
    public void Times_and_numbers_within_a_sentence_follow_the_language()
    {
        Texts texts = Game.Of<Texts>();
        string Power(object number) =>
            texts.Format("raid.power", number).Replace("<sprite=icons/swords> ", "", StringComparison.Ordinal);
        // 53 hours are two days and five hours. Both kinds of argument must take separators and
        // units from the texts' language, not from the machine's culture.
        string Read() => $"{texts.Format("time.left", new TimeLeft(53 * Hour))}, {Power(12_345)}, {Power(1.5f)}";
        Assert.Equal("2 d 5 h left, 12,345, 1.5", Read());
        texts.Language = "ko";
        Assert.Equal("2일 5시간 남음, 12,345, 1.5", Read());
        texts.Language = "de";
        Assert.Equal("Noch 2 T. 5 Std., 12.345, 1,5", Read());
    }
}
