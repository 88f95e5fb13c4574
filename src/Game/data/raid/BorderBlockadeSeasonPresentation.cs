using Engine;

/// <summary>How a season of the raid is shown.</summary>
public sealed class BorderBlockadeSeasonPresentation
{
    public Picture? slotBossImage,
        entryBossImage;

    // Nothing reads these two: the choice of a party shows no boss, and each picture keeps its shape.
    public Picture? partyBossImage;
    public bool preserveBossImageAspect = true;

    public TextRecord? bossName,
        entryDescription;
    public int seasonNumber = 1;

    /// <summary>Whether a season after the first shows the rewards that the server names.</summary>
    public bool useConfiguredFrameRewards;
    public BorderBlockadeTierPreview[] rankingRewards = [];

    public BorderBlockadeRewardPreview[] GetRewards(BorderBlockadeRewardTier tier) => Find(tier)?.rewards ?? [];

    /// <summary>The first and the last place in the tier. The last one is 0 for a tier that the season lacks.</summary>
    public (int First, int Last) GetPlaces(BorderBlockadeRewardTier tier)
    {
        int last = Find(tier)?.lastPlace ?? 0;
        return (
            rankingRewards
                .Where(better => better.lastPlace < last)
                .Select(static better => better.lastPlace)
                .DefaultIfEmpty()
                .Max() + 1,
            last
        );
    }

    /// <summary>Empty when there is no such text.</summary>
    public static string ResolveText(TextRecord? text) => UiLocalizationHelper.Read(text) ?? "";

    BorderBlockadeTierPreview? Find(BorderBlockadeRewardTier tier) =>
        Array.Find(rankingRewards, preview => preview.tier == tier);
}

/// <summary>The groups of places in the ranking, the best first.</summary>
public enum BorderBlockadeRewardTier
{
    Karma = 0,
    Oblivion = 1,
    Gold = 2,
    Silver = 3,
}

public sealed class BorderBlockadeTierPreview
{
    public required BorderBlockadeRewardTier tier;

    /// <summary>The last place of the ranking that still belongs to the tier.</summary>
    public int lastPlace;
    public BorderBlockadeRewardPreview[] rewards = [];
}

/// <summary>Some items, or a frame for the profile.</summary>
public sealed class BorderBlockadeRewardPreview
{
    public Item? item;
    public int amount = 1;
    public string profileFrameId = "";
}
