using Engine;

/// <summary>What was received: its picture on the colour of its rarity, and how many.</summary>
public sealed class RewardSlot : Component
{
    public required Image icon,
        frame;
    public required Text amount;
    public required SceneObject plain;

    /// <summary>One frame for each rarity, from common on.</summary>
    public required Picture[] rarityFrames;

    /// <param name="rarity">Null for something without a rarity, which has a plain frame.</param>
    public void Show(Picture? picture, string count, ItemRarity? rarity = null)
    {
        icon.picture = picture;
        icon.Object.IsOn = picture is not null;
        amount.Value = count;
        plain.IsOn = rarity is null;
        frame.Object.IsOn = rarity is not null;
        if (rarity is { } known)
            frame.picture = rarityFrames[(int)known];
    }
}
