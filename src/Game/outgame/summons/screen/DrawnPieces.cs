using Engine;

/// <summary>What came out of the box: one piece in the middle, or up to ten around the best one.</summary>
public sealed class DrawnPieces : Component
{
    const float Scale = 1.5f,
        LegendScale = 1.95f,
        OnlyScale = 2.6f;

    /// <summary>From the middle of a frame to its lower edge, on which its name lies.</summary>
    const float HalfFrame = 62;

    /// <summary>The places for one piece, and for several.</summary>
    public required Box layout1,
        layout10,
        glows1,
        glows10;
    public required EquipmentSlotUI slot1;
    public required EquipmentSlotUI[] slots10;

    /// <summary>The names below the slots, in the same order.</summary>
    public required Text name1;
    public required Text[] names10;

    /// <summary>The lights behind the slots, in the same order.</summary>
    public required RarityGlow glow1;
    public required RarityGlow[] glowsOf10;

    /// <param name="pieces">The best one last.</param>
    public void Show(IReadOnlyList<EquipmentItem> pieces)
    {
        bool isSingle = pieces.Count == 1;
        layout1.Object.IsOn = glows1.Object.IsOn = isSingle;
        layout10.Object.IsOn = glows10.Object.IsOn = !isSingle;
        if (isSingle)
        {
            Show(slot1, glow1, name1, pieces[0], OnlyScale);
            return;
        }
        // Fewer than ten take the last places. What lay on the others is gone.
        for (int i = 0; i < slots10.Length; i++)
        {
            EquipmentItem? piece = pieces.ElementAtOrDefault(i - slots10.Length + pieces.Count);
            slots10[i].Object.IsOn = piece is not null;
            float scale = piece is { baseRarity: >= ItemRarity.Legend } ? LegendScale : Scale;
            Show(slots10[i], glowsOf10[i], names10[i], piece, scale);
            names10[i].Object.Need<Box>().Shift = new(0, (Scale - scale) * HalfFrame);
        }
    }

    static void Show(EquipmentSlotUI slot, RarityGlow glow, Text name, EquipmentItem? piece, float scale)
    {
        name.Object.IsOn = piece is not null;
        glow.Show(piece?.baseRarity);
        if (piece is null)
            return;
        slot.SetShowActionsOnInfoPopup(false);
        slot.Setup(new EquipmentInstance(piece), null);
        slot.Object.LocalScale = new(scale);
        // The sign of the gauge that promises such a piece.
        string sign = piece.isSRank ? "<sprite=icons/crown> " : "";
        name.WriteBy(() => sign + EquipmentNames.Of(piece));
    }
}
