using Engine;

/// <summary>
/// Writes how rare a piece is, in the colour of its rarity. The ground is cream, so bright colours have a dark edge.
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
