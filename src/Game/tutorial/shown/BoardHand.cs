using System.Numerics;
using Engine;

/// <summary>
/// Shows how a blessing is laid: it is carried to the slot that waits for it, and then the button is pressed.
/// </summary>
public sealed class BoardHand : Component
{
    public required TappingHand hand;

    /// <summary>The blessing that the hand carries.</summary>
    public required BingoSlotUI piece;

    protected override void LateUpdate()
    {
        BlessBingoPopup? board = PopupCanvasManager.Instance.FindPopup<BlessBingoPopup>();
        // A player who carries the blessing himself needs no hand that shows it, nor does one who reads another popup.
        bool isNeeded =
            board is { IsOpen: true }
            && UIManager.Instance.CurrentOpenPopup == board
            && DraggableIcon.InstanceOrNone is not { IsShown: true }
            && Game.Own<LastHand>().Now != Hand.Keys;
        hand.Object.IsOn = isNeeded;
        piece.Object.IsOn = isNeeded && board is { ConfirmButton.isPressable: false };
        if (!isNeeded || board is null)
            return;
        if (board.ConfirmButton.isPressable)
            hand.TapAt(MiddleOf(board.ConfirmButton));
        else if (SlotPointer.FindSlot(board) is { } slot)
        {
            hand.Carry(MiddleOf(board.SourceBlessSlot), MiddleOf(slot));
            if (piece.GetCurrentBless() != board.SourceBlessSlot.GetCurrentBless())
                piece.SetBless(board.SourceBlessSlot.GetCurrentBless());
            piece.Object.Need<Box>().at = hand.Object.Need<Box>().at;
        }
    }

    static Vector2 MiddleOf(Component part) =>
        part.Object.Need<Box>().AreaOnCanvas.Middle - new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
}
