using Engine;

/// <summary>
/// Writes how rare a piece is, in the colour of its rarity. Bright colours get a dark edge, since the background is
/// cream.
/// </summary>
public sealed class ShownRarity : Component
{
    const float Dark = 0.3f;

    public required Text text;
    public required TextStyle bright,
        dark;

    public void Show(EquipmentInstance piece)
    {
        Color color = EquipmentNames.ColorOf(piece.CurrentRarity);
        float brightness = 0.3f * color.R + 0.6f * color.G + 0.1f * color.B;
        text.style = brightness < Dark ? dark : bright;
        text.color = color;
        text.WriteBy(() => EquipmentNames.RarityOf(piece));
    }
}
