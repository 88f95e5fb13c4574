using Engine;

/// <summary>The options that all equipment has.</summary>
[Folder("equipment/options")]
public sealed class EquipmentOptions : ContentRecord
{
    public const string ResourceName = "options";

    public required List<EquipmentSubOption> subOptions;
}
