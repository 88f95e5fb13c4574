using Engine;

/// <summary>
/// Writes how rare a piece is, in the colour of its rarity. Dark colours get a light edge, since the ground is dark.
/// </summary>
public sealed class ShownRarity : Component
{
    const float Dark = 0.3f;

    public required Text text;
    public required TextStyle bright,
        dark;

    public void Show(EquipmentInstance piece) => Show(piece.CurrentRarity, () => EquipmentNames.RarityOf(piece));

    public void Show(ItemRarity rarity) => Show(rarity, () => EquipmentNames.OfRarity(rarity));

    void Show(ItemRarity rarity, Func<string> words)
    {
        Color color = EquipmentNames.ColorOf(rarity);
        float brightness = 0.3f * color.R + 0.6f * color.G + 0.1f * color.B;
        text.style = brightness < Dark ? dark : bright;
        text.color = color;
        text.WriteBy(words);
    }
}
