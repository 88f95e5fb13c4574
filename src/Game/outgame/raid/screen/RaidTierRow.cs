using Engine;

/// <summary>What those get who stand that high when the season ends.</summary>
public sealed class RaidTierRow : Component
{
    public required BorderBlockadeRewardTier tier;
    public required Text nameText, amountText;
    public required Image icon;

    /// <summary>Frames are seen once the game knows how they look.</summary>
    public void Show(BorderBlockadeSeasonPresentation? season)
    {
        nameText.Show($"raid.tier_{tier}");
        BorderBlockadeRewardPreview? thing = season is null ? null : Array.Find(season.GetRewards(tier), static reward => reward.item is not null);
        Object.IsOn = thing is not null;
        icon.picture = thing?.item?.itemIcon;
        amountText.Value = "x" + ResultNumbers.Grouped(thing?.amount ?? 0);
    }
}
