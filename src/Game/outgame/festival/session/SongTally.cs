using System.Globalization;
using Engine;

/// <summary>Counts how early or late the good strikes of a song were, for each third of it.</summary>
sealed class SongTally
{
    static readonly IReadOnlyList<string> _thirds =
    [
        "festival.tally.first",
        "festival.tally.middle",
        "festival.tally.last",
    ];

    readonly int[] _hits = new int[3];
    readonly double[] _errors = new double[3];

    public int Perfect { get; private set; }
    public int Good { get; private set; }

    /// <param name="part">How much of the song was over, from 0 to below 1: the very end has no foes.</param>
    /// <param name="errorMs">Below 0 when the strike was early.</param>
    public void Add(bool isPerfect, double part, double errorMs)
    {
        if (isPerfect)
            Perfect++;
        else
            Good++;
        int third = (int)(part * _hits.Length);
        _hits[third]++;
        _errors[third] += errorMs;
    }

    public string Summary(Texts texts) =>
        Perfect + Good == 0
            ? texts.Get("festival.tally.none")
            : texts.Format("festival.tally.summary", Perfect, Good, Signed(_errors.Sum() / (Perfect + Good)));

    public string Report(Texts texts) =>
        string.Concat(_thirds.Select((third, i) => $" / {texts.Get(third)}{Texts.Colon}{Third(i, texts)}"));

    public static string Signed(double milliseconds) => milliseconds.ToString("+0;-0;0", CultureInfo.InvariantCulture);

    string Third(int i, Texts texts) =>
        _hits[i] == 0 ? texts.Get("festival.tally.empty") : $"{Signed(_errors[i] / _hits[i])}ms ({_hits[i]})";
}
