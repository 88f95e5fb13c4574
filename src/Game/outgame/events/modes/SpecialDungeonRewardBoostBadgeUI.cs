using Engine;

/// <summary>Says beside a special mode, or beside the door to all of them, that there is more to win today.</summary>
public sealed class SpecialDungeonRewardBoostBadgeUI : Component
{
    /// <summary>Left out, the badge shows the best boost of all modes.</summary>
    public GameModeType? mode;

    public required Box badge;
    public required Text label;

    public void Refresh()
    {
        int multiplier = mode is { } one
            ? SpecialDungeonRewardBoostService.GetRewardMultiplier(one)
            : SpecialDungeonRewardBoostService.GetHighestActiveMultiplier();
        badge.Object.IsOn = multiplier > 1;
        label.Show("UI_RewardMulti_Name", multiplier);
    }

    protected override void Enabled()
    {
        SpecialDungeonRewardBoostService.Changed += Refresh;
        Refresh();
        SpecialDungeonRewardBoostService.RefreshAsync(forceRefresh: false).Watch("asking what pays more");
    }

    protected override void Disabled() => SpecialDungeonRewardBoostService.Changed -= Refresh;
}
