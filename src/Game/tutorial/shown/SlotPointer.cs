using Engine;

/// <summary>Points at the one slot that takes the new blessing.</summary>
public sealed class SlotPointer : ScreenPointer
{
    public static Box? FindSlot(BlessBingoPopup board) =>
        TutorialManager.Instance.Blessings.Slot is { } slot ? board.CurrentBoard.slots[slot].Object.Need<Box>() : null;

    protected override Box? Find() =>
        PopupCanvasManager.Instance.FindPopup<BlessBingoPopup>() is { IsOpen: true } board ? FindSlot(board) : null;
}
