/*
 * Checks how a trial turns the timing errors of taps, in milliseconds, into an offset or into a
 * reason why there is none. Errors are recorded one by one under a running beat number, and
 * TryResult then judges them together. With four beats to a set there are three sets, so beats run
 * from 0 to 11.
 */
using System.Globalization;
using Xunit;

public sealed class MoonCollectCalibrationTrialTests
{
    /// <summary>
    /// Bars part the sets. In the first row 300 is dropped and the other eleven average 440 / 11 =
    /// 40. The offset is rounded to the nearest 5 and the told mean to the nearest 1, halves away
    /// from zero: 42.5 gives 45 and 43, 42.4 gives 40 and 42.
    /// </summary>
    [Theory]
    [InlineData("40 41 39 40 | 40 42 38 40 | 40 40 40 300", true, 40, "유효 11/12회 · 평균 +40ms")]
    [InlineData("42.5 42.5 42.5 42.5 | 42.5 42.5 42.5 42.5", true, 45, "유효 8/12회 · 평균 +43ms")]
    [InlineData("-42.5 -42.5 -42.5 -42.5 | -42.5 -42.5 -42.5 -42.5", true, -45, "유효 8/12회 · 평균 -43ms")]
    [InlineData("42.4 42.4 42.4 42.4 | 42.4 42.4 42.4 42.4", true, 40, "유효 8/12회 · 평균 +42ms")]
    // The third set lies so far off that it doesn't count.
    [InlineData("10 10 10 10 | 20 20 20 20 | 115 115 115 115", true, 15, "유효 8/12회 · 평균 +15ms")]
    [InlineData("0 0 0 0 | 0 0 0", false, 0, "측정 부족 · 7/12회 (최소 8회)")]
    [InlineData("0 0 0 0 | 0 0 0 400", false, 0, "안정된 입력 부족 · 7/12회 (최소 8회)")]
    [InlineData("-110 -90 -70 -50 | 0 0 0 0 | 50 70 90 110", false, 0, "박자가 아직 불규칙해요 · 다시 측정해 주세요")]
    [InlineData("451 451 451 451 | 451 451 451 451", false, 0, "±450ms 범위를 넘었어요 · 다시 측정해 주세요")]
    public void Steady_taps_give_an_offset_and_others_a_reason(
        string taps,
        bool isMeasured,
        int expected,
        string reason
    )
    {
        using var driver = GameDriver.Start();
        var trial = new MoonCollectCalibrationTrial(4);
        // The third tap of the second set gets beat 1 * 4 + 2 = 6.
        foreach ((int set, string errors) in taps.Split('|').Index())
        foreach ((int beat, string error) in errors.Split(' ', StringSplitOptions.RemoveEmptyEntries).Index())
            Assert.True(trial.Record(set * 4 + beat, double.Parse(error, CultureInfo.InvariantCulture)));
        Assert.Equal(isMeasured, trial.TryResult(out int milliseconds, out string told));
        Assert.Equal(expected, milliseconds);
        Assert.Equal(reason, told);
    }

    [Fact]
    public void Each_beat_counts_once_and_only_within_its_window()
    {
        var trial = new MoonCollectCalibrationTrial(4);
        Assert.True(trial.Record(4, 480));
        // Turned down in this order: a beat already recorded, an error above 480, one that is no
        // number, and beats past either end of 0 to 11.
        Assert.False(
            trial.Record(4, 10)
                || trial.Record(5, 481)
                || trial.Record(5, double.NaN)
                || trial.Record(12, 0)
                || trial.Record(-1, 0)
        );
        Assert.Equal((1, 0, 1), (trial.Count, trial.SamplesInSet(0), trial.SamplesInSet(1)));
        // Four beats go before the first set and two lie between sets, so beat 4, which opens the
        // second set, falls on 4 + 4 + 2 = 10.
        Assert.Equal([4, 7, 10, 19], new[] { 0, 3, 4, 11 }.Select(trial.HitBeat));
        // Three sets of 8 make 24, and two thirds of them are required.
        Assert.Equal(24, new MoonCollectCalibrationTrial(8).Expected);
        Assert.Equal(16, new MoonCollectCalibrationTrial(8).Required);
        Assert.Throws<ArgumentOutOfRangeException>("beats", () => new MoonCollectCalibrationTrial(5));
    }
}
