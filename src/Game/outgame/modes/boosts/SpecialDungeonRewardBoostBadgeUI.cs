using Engine;

/// <summary>A badge at a special mode, or at the door to all of them: today its rewards are multiplied.</summary>
public sealed class SpecialDungeonRewardBoostBadgeUI : Component
{
    /// <summary>Left out, the badge shows the best boost of all modes.</summary>
    public GameModeType? mode;

    public required Box badge;
    public required Text label;

    /// <summary>The day for which the server was asked last.</summary>
    string _askedFor = "";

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
        Ask();
    }

    protected override void Disabled() => SpecialDungeonRewardBoostService.Changed -= Refresh;

    protected override void Update()
    {
        if (_askedFor != EventToday.Key)
            Ask();
    }

    void Ask()
    {
        _askedFor = EventToday.Key;
        SpecialDungeonRewardBoostService.RefreshAsync(forceRefresh: false).Watch("asking what pays more");
    }
}
