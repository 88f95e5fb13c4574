/// <summary>The record of a blessing: what everybody sees of it, what it does, and how it is won.</summary>
[Folder("blessings")]
public sealed class Bless : Item
{
    public required BlessBuff buffEffect;

    /// <summary>A run can offer the blessing again after the hero has had it.</summary>
    public bool canAppearMultipleTimes;

    /// <summary>The <see cref="BlessInstance.customStateValue"/> with which each new one begins.</summary>
    public float defaultCustomStateValue;

    /// <summary>
    /// The chance, in percent, that a new one is an Oblivion blessing: it has all its tags and matches every other.
    /// </summary>
    public float oblivionChancePercentage;

    public BlessSourceTag sourceTags;
    public BlessUnlockTier unlockTier = BlessUnlockTier.Tier1;

    /// <summary>
    /// Its weight when an altar draws a blessing; those of the third tier have a low one. With 0 it is never drawn.
    /// </summary>
    public float altarWeight = 100;

    /// <summary>Does next to nothing for a hero without critical hits.</summary>
    public bool needsCriticals;

    /// <summary>Does nothing unless the hero charges a skill, which some never do.</summary>
    public bool needsCharge;

    /// <summary>Does nothing for a hero without a skill, even if that one needn't be charged.</summary>
    public bool needsSkill;

    /// <summary>
    /// Does nothing without something else of this kind, such as shots, which some heroes get from other blessings
    /// alone.
    /// </summary>
    public BlessSourceTag needs;

    /// <summary>
    /// Isn't offered in a player's first runs: it is useless without certain other blessings, or its drawback would put
    /// a newcomer off.
    /// </summary>
    public bool isForLater;

    public BlessUnlockSource unlockSource;

    // Only for blessings won from a boss. The server reads these fields, and counts how often the boss was defeated.
    public string bossChapterId = "";
    public int bossStageIndex;
    public int requiredBossKillCount = 1;

    /// <summary>A joker has no tags and breaks a curse unharmed.</summary>
    public bool IsJoker => buffEffect is JokerBuff;

    public bool IsBossBlessing => unlockSource == BlessUnlockSource.BossKill;

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(unlockTier != BlessUnlockTier.None, unlockTier);
        check.That(altarWeight >= 0, altarWeight);
    }

    /// <summary>A blessing does nothing when it is picked up, only when it is placed on the board.</summary>
    protected override void Take(Pickup found) { }
}

/// <summary>How a blessing works, as shown by the signs in its description. One can be of several kinds.</summary>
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
