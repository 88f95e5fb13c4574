using Engine;

/// <summary>
/// Measures how much later than the beat a player presses, over three sets of beats, one a second. Presses that are far
/// from the others are left out. If the rest is too irregular, there is no result but a reason.
/// </summary>
public sealed class MoonCollectCalibrationTrial
{
    public const double BeatIntervalSeconds = 1,
        CaptureWindowSeconds = 0.48;
    public const int MaxOffsetMs = 450,
        PreparationBeats = 4,
        SetCount = 3,
        RestBeats = 2;

    /// <summary>The largest error that counts. It lies beyond the window only by what rounding adds.</summary>
    const double LargestErrorMs = CaptureWindowSeconds * 1000 + 0.001;

    // Three standard deviations, which are 4.4478 times the median absolute deviation.
    const double LeastOutlierMs = 60,
        OutlierSpreads = 4.4478;
    const double LargestSetDifferenceMs = 100,
        LargestDeviationMs = 80;
    const int RoundedToMs = 5;

    readonly bool[] _recorded;
    readonly double[] _errors;

    public MoonCollectCalibrationTrial(int beats)
    {
        if (beats is not (4 or 8))
            throw new ArgumentOutOfRangeException(nameof(beats));
        BeatsPerSet = beats;
        _recorded = new bool[SetCount * beats];
        _errors = new double[SetCount * beats];
    }

    public int BeatsPerSet { get; }
    public int Count { get; private set; }
    public int AcceptedCount { get; private set; }
    public double MeanMs { get; private set; }
    public double DeviationMs { get; private set; }
    public int Expected => _errors.Length;
    public int Required => 2 * Expected / 3;

    /// <summary>Rounds to steps of 5 ms, since nobody feels a smaller difference.</summary>
    internal static int Rounded(double milliseconds) =>
        RoundedToMs * (int)Math.Round(milliseconds / RoundedToMs, MidpointRounding.AwayFromZero);

    /// <summary>The beat on which a press is expected.</summary>
    /// <param name="note">Which press of the whole measurement, from 0.</param>
    public int HitBeat(int note) => PreparationBeats + note + RestBeats * (note / BeatsPerSet);

    public int SamplesInSet(int set) => _recorded.AsSpan(set * BeatsPerSet, BeatsPerSet).Count(true);

    /// <param name="errorMs">Positive when the press was late.</param>
    public bool Record(int note, double errorMs)
    {
        if ((uint)note >= (uint)Expected || _recorded[note] || !(Math.Abs(errorMs) <= LargestErrorMs))
            return false;
        _recorded[note] = true;
        _errors[note] = errorMs;
        Count++;
        return true;
    }

    /// <param name="milliseconds">How much later than the beat the player presses.</param>
    /// <param name="reason">A text for the player: why there is no result, or how good it is.</param>
    public bool TryResult(out int milliseconds, out string reason)
    {
        milliseconds = 0;
        MeanMs = 0;
        DeviationMs = 0;
        AcceptedCount = 0;
        if (Count < Required)
            return Fail("festival.timing.few", out reason, Count, Expected, Required);

        double[] known = [.. _errors.Where((_, note) => _recorded[note])];
        double median = Median(known),
            threshold = Math.Max(
                LeastOutlierMs,
                Median([.. known.Select(error => Math.Abs(error - median))]) * OutlierSpreads
            );
        Span<int> counts = stackalloc int[SetCount];
        Span<double> sums = stackalloc double[SetCount];
        double squares = 0;
        for (int note = 0; note < Expected; note++)
        {
            if (!_recorded[note] || Math.Abs(_errors[note] - median) > threshold)
                continue;
            AcceptedCount++;
            squares += _errors[note] * _errors[note];
            counts[note / BeatsPerSet]++;
            sums[note / BeatsPerSet] += _errors[note];
        }
        if (AcceptedCount < Required)
            return Fail("festival.timing.unsteady", out reason, AcceptedCount, Expected, Required);

        MeanMs = (sums[0] + sums[1] + sums[2]) / AcceptedCount;
        DeviationMs = Math.Sqrt(Math.Max(0, squares / AcceptedCount - MeanMs * MeanMs));
        if (!IsRegular(counts, sums))
            return Fail("festival.timing.irregular", out reason);
        if (Math.Abs(MeanMs) > MaxOffsetMs)
            return Fail("festival.timing.far", out reason, MaxOffsetMs);
        milliseconds = Rounded(MeanMs);
        reason = Game.Of<Texts>().Format("festival.timing.good", AcceptedCount, Expected, SongTally.Signed(MeanMs));
        return true;
    }

    bool IsRegular(ReadOnlySpan<int> counts, ReadOnlySpan<double> sums)
    {
        double least = double.MaxValue,
            most = double.MinValue;
        for (int set = 0; set < SetCount; set++)
        {
            // The mean of only a few presses would say nothing.
            if (counts[set] < BeatsPerSet / 2)
                continue;
            least = Math.Min(least, sums[set] / counts[set]);
            most = Math.Max(most, sums[set] / counts[set]);
        }
        return most - least <= LargestSetDifferenceMs && DeviationMs <= LargestDeviationMs;
    }

    static double Median(double[] values)
    {
        Array.Sort(values);
        int middle = values.Length / 2;
        return values.Length % 2 == 1 ? values[middle] : (values[middle - 1] + values[middle]) / 2;
    }

    static bool Fail(string why, out string reason, params ReadOnlySpan<object?> values)
    {
        reason = Game.Of<Texts>().Format(why, values);
        return false;
    }
}
