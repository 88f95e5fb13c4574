using Engine;

/// <summary>What a piece gives besides. Under its cover it waits for a rarer piece.</summary>
public sealed class EquipmentSubOptionLine : Component
{
    public required Text text,
        unlockedBy;
    public required SceneObject cover;

    /// <param name="subOption">Null where the piece has no more.</param>
    public void Show(EquipmentInstance piece, EquipmentSubOption? subOption)
    {
        bool isLocked = subOption is null || subOption.forceLockedDisplay || !piece.IsSubOptionUnlocked(subOption);
        cover.IsOn = isLocked;
        text.WriteBy(() => subOption is null ? "-" : EquipmentSubOptionLocalizationUtil.GetDisplayText(subOption));
        unlockedBy.Object.IsOn = isLocked && subOption is not null;
        if (subOption is null)
            return;
        unlockedBy.WriteBy(() => EquipmentNames.OfRarity(subOption.unlockRarity));
        unlockedBy.color = EquipmentNames.ColorOf(subOption.unlockRarity);
    }
}
