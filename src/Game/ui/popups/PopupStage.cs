/// <summary>Where a popup stands between two openings.</summary>
enum PopupStage
{
    Closed,

    /// <summary>On the stack, being filled; not seen yet.</summary>
    Arriving,
    Opening,
    Open,
    Closing,
}
