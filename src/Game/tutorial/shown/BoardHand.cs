using System.Numerics;
using Engine;

/// <summary>
/// A hand that shows how to lay a blessing: it carries the blessing to its slot, and then presses the button.
/// </summary>
public sealed class BoardHand : Component
{
    public required TappingHand hand;

    /// <summary>The blessing that the hand carries.</summary>
    public required BingoSlotUI piece;

    protected override void LateUpdate()
    {
        // Hidden while the player carries the blessing himself, reads another popup or plays with keys.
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

    static Vector2 MiddleOf(Component part) => part.Object.Need<Box>().AreaOnCanvas.Middle - CanvasFit.Middle;
}
