using System.Globalization;

namespace Server;

/// <summary>
/// The settings of a raid season, reduced to what the server needs. The game reads more from the same file.
/// </summary>
[Folder("modes/raids")]
public sealed class RaidConfig : ContentRecord, IChecked
{
    public required string configId;

    /// <summary>The health of the boss, before the multiplier of the difficulty.</summary>
    public required int bossHealth;
    public List<RaidDifficulty> difficulties = [];
    public RaidPresentation presentation = new();

    /// <summary>The first season that uses these settings.</summary>
    public int Number => int.Parse(Digits, CultureInfo.InvariantCulture);

    public long HealthAt(BorderBlockadeDifficulty difficulty) =>
        (long)Math.Ceiling(bossHealth * difficulties.First(one => one.difficulty == difficulty).bossHpMultiplier);

    public void Check(ContentCheck check)
    {
        check.That(int.TryParse(Digits, out _), configId, expected: "the number of a season at its end");
        // Players open one after the other, and would pay for one that is missing.
        if (
            !difficulties
                .Select(static one => (int)one.difficulty)
                .Order()
                .SequenceEqual(Enumerable.Range(1, difficulties.Count))
        )
            check.Mistake("a difficulty is missing below the hardest one, or stands here twice", nameof(difficulties));
    }

    string Digits => configId[(configId.LastIndexOf('_') + 1)..];
}

public sealed class RaidDifficulty
{
    public BorderBlockadeDifficulty difficulty = BorderBlockadeDifficulty.Easy;
    public double bossHpMultiplier = 1;
}

public sealed class RaidPresentation
{
    public string bossName = "";
    public List<RaidTier> rankingRewards = [];
}

/// <summary>The rewards for the best players at the end of a season.</summary>
public sealed class RaidTier
{
    public string tier = "";

    /// <summary>The last place that receives these rewards. Players in a better tier receive only that one's.</summary>
    public int lastPlace;
    public List<RaidPrize> rewards = [];
}

/// <summary>Either some items or a frame for the profile.</summary>
public sealed class RaidPrize
{
    public ItemIDType? item;
    public int amount = 1;
    public string profileFrameId = "";
}
