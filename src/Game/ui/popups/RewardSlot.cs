using Engine;

/// <summary>One cell of a reward list.</summary>
public sealed class RewardSlot : Component
{
    public required Image icon;
    public required Text amount;

    public void Show(RewardLook? look, string count)
    {
        (icon.picture, icon.Object.IsOn) = (look?.Picture, look?.Picture is not null);
        amount.Value = count;
    }
}
