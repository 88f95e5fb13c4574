using Engine;

/// <summary>An option of a piece. It lies under a cover until the piece is rare enough.</summary>
public sealed class EquipmentSubOptionLine : Component
{
    public required Text text;
    public required ShownRarity unlockedBy;
    public required SceneObject cover;

    /// <param name="subOption">Null when the piece has no more options.</param>
    public void Show(EquipmentInstance piece, EquipmentSubOption? subOption)
    {
        bool isLocked = subOption is null || subOption.forceLockedDisplay || !piece.IsSubOptionUnlocked(subOption);
        cover.IsOn = isLocked;
        text.WriteBy(() => subOption is null ? "-" : EquipmentSubOptionLocalizationUtil.GetDisplayText(subOption));
        unlockedBy.Object.IsOn = isLocked && subOption is not null;
        if (subOption is not null)
            unlockedBy.Show(subOption.unlockRarity);
    }
}
