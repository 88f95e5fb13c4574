using System.Numerics;
using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenEquipment() => Popups.Get<EquipUI>().Show();

    /// <param name="position">The place of the cell that asks. Nothing reads it.</param>
    /// <param name="showActions">The piece can be put on or taken off there.</param>
    public void OpenEquipmentInfoPopup(EquipmentInstance? equipment, Vector2 position, bool showActions)
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<ItemInfoPopup>().PrepareAndOpen(equipment, showActions);
    }

    /// <param name="initialBase">The piece to be improved; null to choose one there.</param>
    public void OpenMergeUI(EquipmentInstance? initialBase) => Popups.Get<MergeUI>().Show(initialBase);

    public void OpenSlotEnforceUI()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Get<SlotEnforceUI>().controller.Open();
    }
}
