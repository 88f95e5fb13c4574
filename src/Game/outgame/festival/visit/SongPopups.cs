using Engine;

/// <summary>Shows the game's popups in front of a song, until it is disposed.</summary>
sealed class SongPopups : IDisposable
{
    readonly MoonFesUI _screen;
    readonly PopupLoan _loan;

    /// <param name="shown">
    /// The popup that takes the place of the song's screen. Null if only the sign is needed that the game waits.
    /// </param>
    public SongPopups(MoonFesUI screen, PopupUI? shown)
    {
        _screen = screen;
        _loan = new(PopupCanvasManager.Instance, MoonFesUI.Order + 1, spared: shown);
        if (shown is null)
            screen.SetPopupCanvasVisible(true);
        else
            screen.SetOptionsVisible(true);
    }

    public void Dispose()
    {
        if (_screen.IsAlive)
            _screen.SetOptionsVisible(false);
        _loan.GiveBack();
    }
}
