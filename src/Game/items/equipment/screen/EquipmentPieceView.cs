using Engine;

/// <summary>Shows the piece in hand beside the worn one.</summary>
public sealed class EquipmentPieceView : Component
{
    public required Text selectedItemName;
    public required ShownRarity selectedItemRarity;
    public required EquipmentSlotUI worn,
        chosen;
    public required SceneObject wornWord;

    /// <summary>Seen only when all lines agree that the piece is better, or that it is worse.</summary>
    public required Image better;
    public required Image light;
    public required EquipmentStatLine[] lines;
    public required Picture upwards,
        downwards;

    /// <summary>Whether the piece is better than the worn one; null where that can't be said.</summary>
    public bool? IsBetter { get; private set; }

    /// <param name="other">The worn piece of the same kind; null for an empty place.</param>
    public void Show(EquipmentInstance piece, EquipmentInstance? other)
    {
        bool isWorn = other == piece;
        chosen.Setup(piece, _ => chosen.OpenDetails());
        selectedItemName.WriteBy(() => EquipmentNames.Of(piece.Data));
        selectedItemRarity.Show(piece);
        light.tint = EquipmentNames.ColorOf(piece.CurrentRarity).WithAlpha(light.tint.A);

        worn.Object.IsOn = !isWorn;
        wornWord.IsOn = !isWorn && other is not null;
        worn.place = piece.Data.equipmentType;
        worn.Setup(other, null);

        EquipmentManager equipment = EquipmentManager.Instance;
        EquipmentType place = piece.Data.equipmentType;
        if (equipment.EquippedItems.GetValueOrDefault(place) == piece)
            EquipmentStatLine.ShowRaised(
                lines,
                piece,
                equipment.GetSlotStatMultiplierForLevel(equipment.GetEquipmentSlotLevel(place))
            );
        else
            EquipmentStatLine.ShowAll(lines, piece, isWorn ? null : other);

        bool? isBetter = isWorn ? null : ShownStat.IsBetter(piece, other);
        better.Object.IsOn = isBetter is not null;
        better.picture = isBetter == true ? upwards : downwards;
        IsBetter = other is null ? null : isBetter;
    }
}
