/// <summary>
/// A pass: levels that come with one kind of play, and what lies on each side of them. Its name is for good: accounts
/// remember it.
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

    /// <summary>Points, stages, draws or floors from one level to the next.</summary>
    public int needed = 1;

    /// <summary>How much had to be counted before the first level.</summary>
    public int start;

    /// <summary>
    /// After so many days the next season begins, with the next number in its name; 0 for a pass that never ends.
    /// </summary>
    public int seasonDays;

    /// <summary>The span of that length, counted since 1970, in which the first one runs.</summary>
    public int firstSeason;

    /// <summary>The chapter whose stages count.</summary>
    public string chapter = "";

    /// <summary>Comes when all that is free of that pass was taken.</summary>
    public string after = "";

    /// <summary>Keys of the game's own texts.</summary>
    public string title = "",
        season = "";

    /// <summary>Of its banner.</summary>
    public string thumbnail = "";

    /// <summary>Left what everybody gets, right the special ones. Each fifth level may have others.</summary>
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

    /// <summary>Levels of Astra are called by her own.</summary>
    public int NumberOf(int level) => mode == PassMode.AstraLevel ? start + level * needed : level;

    public void Check(ContentCheck check)
    {
        check.That(PassMode.All.Contains(mode), mode);
        check.That(levels > 0, levels);
        check.That(needed > 0, needed);
        check.That(seasonDays >= 0 && (seasonDays == 0 || Name.EndsWith("01", StringComparison.Ordinal)), seasonDays);
    }
}
