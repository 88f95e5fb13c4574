using Engine;

/// <summary>One cell of a reward list.</summary>
public sealed class RewardSlot : Component
{
    public required Image icon;
    public required Text amount;

    public void Show(Picture? picture, string count)
    {
        (icon.picture, icon.Object.IsOn) = (picture, picture is not null);
        amount.Value = count;
    }
}
