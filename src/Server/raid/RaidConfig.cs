using System.Globalization;

namespace Server;

/// <summary>
/// A season of the raid, as far as the server counts with it. The game reads more from the same file.
/// </summary>
[Folder("modes/raids")]
public sealed class RaidConfig : ContentRecord, IChecked
{
    public required string configId;

    /// <summary>The health of the season's boss, before the difficulty multiplies it.</summary>
    public required int bossHealth;
    public List<RaidDifficulty> difficulties = [];
    public RaidPresentation presentation = new();

    /// <summary>The first season for which it is meant.</summary>
    public int Number => int.Parse(Digits, CultureInfo.InvariantCulture);

    public long HealthAt(BorderBlockadeDifficulty difficulty) =>
        (long)
            Math.Ceiling(bossHealth * (difficulties.Find(one => one.difficulty == difficulty)?.bossHpMultiplier ?? 1));

    public void Check(ContentCheck check) =>
        check.That(int.TryParse(Digits, out _), configId, expected: "the number of a season at its end");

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

/// <summary>What players get who stand that high at the end.</summary>
public sealed class RaidTier
{
    public string tier = "";

    /// <summary>Whoever stands in this place still gets the rewards, unless a better tier is his.</summary>
    public int lastPlace;
    public List<RaidPrize> rewards = [];
}

/// <summary>Some items, or a frame for the profile.</summary>
public sealed class RaidPrize
{
    public ItemIDType? item;
    public int amount = 1;
    public string profileFrameId = "";
}
