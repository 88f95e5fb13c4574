using Engine;

/// <summary>
/// The festival's scenery behind its entry, before a song is played. It hides the game's own screens until
/// <see cref="GiveBack"/>.
/// </summary>
sealed class RestingWater
{
    readonly MoonCollectSession _session;
    readonly PopupLoan _popups;
    readonly Canvas? _hud;

    /// <param name="entry">The popup that stays in front of the water.</param>
    public RestingWater(MoonFesModeManager festival, PopupUI entry)
    {
        _session = festival.CreateSession();
        _popups = new(PopupCanvasManager.Instance, order: null, entry);
        if (FixedCanvasManager.InstanceOrNone?.Object.Get<Canvas>() is not { isHidden: false } hud)
            return;
        _hud = hud;
        hud.isHidden = true;
    }

    /// <summary>Shows the scenery of that song.</summary>
    public void Show(int song)
    {
        if (song != _session.SelectedSongIndex)
            _session.SelectSong(song);
    }

    public void Step() => _session.UpdateView();

    public void GiveBack()
    {
        if (_hud is { IsAlive: true })
            _hud.isHidden = false;
        _popups.GiveBack();
        _session.Dispose();
    }
}
