/// <summary>The record of a blessing: what everybody sees of it, what it does, and how it is won.</summary>
[Folder("blessings")]
public sealed class Bless : Item
{
    public required BlessBuff buffEffect;

    /// <summary>A run can offer the blessing again after the hero has had it.</summary>
    public bool canAppearMultipleTimes;

    /// <summary>Where each new one begins what its effect counts.</summary>
    public float defaultCustomStateValue;

    /// <summary>How many of a hundred come with all their tags and match every other.</summary>
    public float oblivionChancePercentage;

    public BlessSourceTag sourceTags;
    public BlessUnlockTier unlockTier = BlessUnlockTier.Tier1;

    /// <summary>
    /// How often altars draw it, beside the others. Blessings of the third tier are rarer, and with 0 they never do.
    /// </summary>
    public float altarWeight = 100;

    /// <summary>Does next to nothing for a hero without critical hits.</summary>
    public bool needsCriticals;

    /// <summary>
    /// Waits for the first runs to be over: without the right others it does nothing, or what it takes frightens a
    /// newcomer.
    /// </summary>
    public bool isForLater;

    public BlessUnlockSource unlockSource;

    // Only for blessings that are won from a boss. The server reads them, and counts how often it has fallen.
    public string bossChapterId = "";
    public int bossStageIndex;
    public int requiredBossKillCount = 1;

    public bool IsBossBlessing => unlockSource == BlessUnlockSource.BossKill;

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(unlockTier != BlessUnlockTier.None, unlockTier);
        check.That(altarWeight >= 0, altarWeight);
    }

    /// <summary>From the floor it does nothing: blessings are laid on the board.</summary>
    protected override void Take(Pickup found) { }
}

/// <summary>The kinds of what a blessing does.</summary>
[Flags]
public enum BlessSourceTag
{
    None = 0,
    Summon = 1,
    Bullet = 2,
    Area = 4,
    Status = 8,
    Stack = 16,
    Charge = 32,
}

public enum BlessUnlockTier
{
    None = 0,
    Tier1 = 1,
    Tier2 = 2,
    Tier3 = 3,
}

public enum BlessUnlockSource
{
    Standard = 0,
    BossKill = 1,
}
