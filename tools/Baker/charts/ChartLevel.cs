/// <summary>How difficult the charts of one level are.</summary>
sealed class ChartLevel
{
    public const int BarsPerPhrase = 4;

    static readonly double[] _half = [0, 2],
        _whole = [0, 1, 2, 3];

    static readonly ChartLevel[] _all =
    [
        new() { beats = [_half, _half, _half, _half], isForBeginners = true },
        new()
        {
            beats = [_half, _half, _half, _whole],
            isForBeginners = true,
            turnsBack = true,
            hasQuickOnes = true,
        },
        new()
        {
            beats =
            [
                [0, 1, 2],
                [0, 2, 3],
                [0, 1, 2],
                [0, 2, 3],
            ],
            skeletonPauseSeconds = 12,
            nextToSkeleton = Neighbour.KeepsItAway,
        },
        new()
        {
            beats = [_whole, _whole, _whole, _whole],
            skeletonPauseSeconds = 8,
            nextToSkeleton = Neighbour.MakesRoom,
        },
        new()
        {
            beats = [_whole, _whole, _whole, [0, 0.5, 1, 1.5, 2, 3]],
            endsInRoll = true,
            skeletonPauseSeconds = 5,
        },
    ];

    /// <summary>
    /// What each level strikes where bars don't have four beats: x is a foe on that beat, X one more half a beat later.
    /// </summary>
    static readonly Dictionary<int, string[]> _others = new()
    {
        [3] = ["x.. x.x x.. x.x", "x.x x.. x.x xxx", "xx. x.x xxx x.x", "xxx xxx xxx xxx", "xxx xxx xxx XXx"],
        [5] =
        [
            "x..x. x.x.x x..x. x.x.x",
            "x.xx. x..xx x.xx. x.xxx",
            "x.xxx xx.x. x.xxx xx.xx",
            "xxxxx xxxxx xxxxx xxxxx",
            "xxxxx xxxxx xxxxx XXxxx",
        ],
        [6] =
        [
            "x..x.x x..x.x x..x.x x..x.x",
            "x.xx.x x..x.x x.xx.x x.xx.x",
            "x.xx.x x.xxxx x.xx.x x.xxxx",
            "xxxxxx xxxxxx xxxxxx xxxxxx",
            "xxxxxx xxxxxx xxxxxx XXxxxx",
        ],
        [7] =
        [
            "x.x.x.. x.x.x.x x.x.x.. x.x.x.x",
            "x.x.x.x x.x.xxx x.x.x.x x.x.xxx",
            "x.xxx.x x.x.xxx x.xxx.x x.xxxxx",
            "xxxxxxx xxxxxxx xxxxxxx xxxxxxx",
            "xxxxxxx xxxxxxx xxxxxxx XXxxxxx",
        ],
    };

    /// <summary>The beats on which a foe comes, for each bar of a phrase, when bars have four.</summary>
    public required double[][] beats;

    /// <summary>Foes for beginners come on each lane twice in a row, and go round.</summary>
    public bool isForBeginners;

    /// <summary>The second half of a phrase's last bar comes from the other side.</summary>
    public bool turnsBack;

    /// <summary>The last bar of a phrase goes round the hero.</summary>
    public bool endsInRoll;
    public bool hasQuickOnes;

    /// <summary>The pause between two skeletons; null for none at all.</summary>
    public double? skeletonPauseSeconds;

    /// <summary>
    /// Whether a foe may come right behind a skeleton. A skeleton takes two blows, and a player who is late with the
    /// second would still be striking when the next foe comes. Only at the last level blows are short enough.
    /// </summary>
    public Neighbour nextToSkeleton;

    /// <summary>The beats on which a foe comes, for each bar of a phrase.</summary>
    public double[][] BarsOf(int beatsPerBar) =>
        beatsPerBar == 4
            ? beats
            : [.. _others[beatsPerBar][Array.IndexOf(_all, this)].Split(' ').Select(bar => StruckIn(bar).ToArray())];

    static IEnumerable<double> StruckIn(string bar)
    {
        for (int beat = 0; beat < bar.Length; beat++)
        {
            if (bar[beat] != '.')
                yield return beat;
            if (bar[beat] == 'X')
                yield return beat + 0.5;
        }
    }

    /// <param name="level">The level, counted from 1.</param>
    public static ChartLevel Of(int level) => _all[level - 1];

    /// <summary>What becomes of a foe who would come less than two beats behind a skeleton.</summary>
    public enum Neighbour
    {
        /// <summary>He comes all the same.</summary>
        Comes,

        /// <summary>He comes, and a usual foe in place of the skeleton.</summary>
        KeepsItAway,

        /// <summary>He is left out.</summary>
        MakesRoom,
    }
}
