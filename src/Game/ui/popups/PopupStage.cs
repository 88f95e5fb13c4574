/// <summary>How far a popup is opened or closed.</summary>
enum PopupStage
{
    Closed,

    /// <summary>On the stack, being filled; not seen yet.</summary>
    Arriving,
    Opening,
    Open,
    Closing,
}
