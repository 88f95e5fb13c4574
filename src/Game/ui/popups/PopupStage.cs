/// <summary>
/// How far a popup is opened or closed. Only the popup itself moves on, while <see cref="UIManager"/> says when.
/// </summary>
enum PopupStage
{
    Closed,

    /// <summary>On the stack, being filled; not seen yet.</summary>
    Arriving,

    /// <summary>Seen, but still growing, or not yet listening to the player.</summary>
    Opening,
    Open,

    /// <summary>Still seen, but it doesn't count any more: another popup may be the top one.</summary>
    Closing,
}
