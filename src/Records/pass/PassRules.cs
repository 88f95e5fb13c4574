/// <summary>
/// A pass: one kind of play brings its levels, and each level has a gift on the left and one on the right. Never rename
/// it: accounts refer to it by name.
/// </summary>
[Folder("pass", Many = true)]
public sealed class PassRules : ContentRecord, IChecked
{
    const int Fifth = 5;

    /// <summary>What the pass counts: one of <see cref="PassMode"/>.</summary>
    public string mode = "";

    /// <summary>The pass's place in the list.</summary>
    public int displayOrder;

    public int levels = 1;

    /// <summary>How many points, stages, draws or floors lead from one level to the next.</summary>
    public int needed = 1;

    /// <summary>How much had to be counted before the first level.</summary>
    public int start;

    /// <summary>
    /// After so many days the next season begins, with the next number in its name; 0 for a pass that never ends.
    /// </summary>
    public int seasonDays;

    /// <summary>The number of the first season, if all spans of that length since 1970 are counted.</summary>
    public int firstSeason;

    /// <summary>The chapter whose stages count.</summary>
    public string chapter = "";

    /// <summary>The pass whose free gifts must all be taken before this one appears.</summary>
    public string after = "";

    /// <summary>Keys of the game's own texts.</summary>
    public string title = "",
        season = "";

    /// <summary>The picture of its banner.</summary>
    public string thumbnail = "";

    /// <summary>
    /// The gifts of each level: on the left for everybody, on the right for players who have opened that side. Every
    /// fifth level may have other ones.
    /// </summary>
    public Gift left = new(),
        right = new();
    public Gift? leftFifth,
        rightFifth;

    /// <summary>Without a store the right side opens by itself, once so many levels are reached.</summary>
    public static int LevelsToSpecial(int levels) => (levels + Fifth - 1) / Fifth;

    /// <param name="level">Counted from 1.</param>
    public Gift GiftAt(int level, bool isRight)
    {
        Gift? fifth = isRight ? rightFifth : leftFifth;
        if (level % Fifth == 0 && fifth is not null)
            return fifth;
        return isRight ? right : left;
    }

    /// <summary>How much was counted, before the pass and in it, when this level is reached.</summary>
    public int CountAt(int level) => start + level * needed;

    /// <summary>The number that players see. A pass for Astra shows her own levels.</summary>
    public int NumberOf(int level) => mode == PassMode.AstraLevel ? CountAt(level) : level;

    public void Check(ContentCheck check)
    {
        check.That(PassMode.All.Contains(mode), mode);
        // The server would count something else.
        if (PassMode.Of(mode, Name) != mode)
            check.Mistake($"{Name} is called after stages, so the game counts stages for it, whatever its mode is");
        check.That(levels > 0, levels);
        check.That(needed > 0, needed);
        check.That(seasonDays >= 0, seasonDays);
        // The game reads these levels from its own save, so that a stage cleared a moment ago already shows.
        if (mode == PassMode.StageClear && (needed != 1 || start != 0))
            check.Mistake($"{Name} counts stages, so each stage is a level: it has neither 'needed' nor 'start'");
        if (seasonDays > 0 && !Name.EndsWith("01", StringComparison.Ordinal))
            check.Mistake($"{Name} has seasons, so its name must end in 01. The next ones are 02, 03 and so on");
    }
}
