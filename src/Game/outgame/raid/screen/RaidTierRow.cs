using Engine;

/// <summary>What those get who stand that high when the season ends. A tap tells what it is.</summary>
public sealed class RaidTierRow : Component
{
    public required BorderBlockadeRewardTier tier;
    public required Text nameText, amountText;
    public required Image icon;
    public required Button button;

    Item? _item;

    /// <summary>Frames are seen once the game knows how they look.</summary>
    public void Show(IReadOnlyList<BorderBlockadeRewardPreview> rewards)
    {
        nameText.Show($"raid.tier_{tier}");
        BorderBlockadeRewardPreview? thing = rewards.FirstOrDefault(static reward => reward.item is not null);
        (Object.IsOn, _item, icon.picture) = (thing is not null, thing?.item, thing?.item?.itemIcon);
        amountText.Value = "x" + ResultNumbers.Grouped(thing?.amount ?? 0);
    }

    protected override void Created() => button.Clicked += () => PopupCanvasManager.InstanceOrNone?.OpenItemSubPopup(_item, Object.Get<Box>());
}
