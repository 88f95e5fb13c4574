using Engine;

/// <summary>One cell of a reward list.</summary>
public sealed class RewardSlot : Component
{
    public required Image icon, frame;
    public required Text amount;
    public required SceneObject plain;

    /// <summary>Of equipment, from common on.</summary>
    public required Picture[] rarityFrames;

    /// <param name="rarity">Null for what has no frame of its own.</param>
    public void Show(Picture? picture, string count, ItemRarity? rarity = null)
    {
        (icon.picture, icon.Object.IsOn) = (picture, picture is not null);
        amount.Value = count;
        (plain.IsOn, frame.Object.IsOn) = (rarity is null, rarity is not null);
        if (rarity is { } known) frame.picture = rarityFrames[Math.Clamp((int)known, 0, rarityFrames.Length - 1)];
    }
}
