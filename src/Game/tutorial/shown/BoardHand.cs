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
        // A player who carries the blessing himself needs no hand that shows it, nor does one who reads another popup.
        if (
            PopupCanvasManager.Instance.FindPopup<BlessBingoPopup>() is not { IsOpen: true } board
            || UIManager.Instance.CurrentOpenPopup != board
            || DraggableIcon.InstanceOrNone is { IsShown: true }
            || Game.Own<LastHand>().Now == Hand.Keys
        )
        {
            hand.Object.IsOn = piece.Object.IsOn = false;
            return;
        }
        hand.Object.IsOn = true;
        piece.Object.IsOn = !board.ConfirmButton.isPressable;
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
