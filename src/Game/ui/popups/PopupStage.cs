/// <summary>
/// How far a popup is opened or closed. Only the popup itself moves on, while <see cref="UIManager"/> says when. There
/// are three ways out:
/// <list type="bullet">
/// <item><see cref="PopupUI.Close"/> is the usual one, for players and callers. Only it calls OnClose.</item>
/// <item><see cref="UIManager.CloseSpecificPopup"/>, CloseCurrentPopup and CloseAllPopups look the
/// same.</item>
/// <item><see cref="UIManager.DropPopup"/> and ForceCloseAll put popups away at once.</item>
/// </list>
/// So what must happen however a popup goes belongs in its Disabled, which comes on each of them once it was seen.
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
