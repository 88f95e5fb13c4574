using Engine;

/// <summary>
/// The festival's water behind its entry, before anybody plays. The game's own screens are unseen until it is given
/// back.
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

    /// <summary>Lays the floor of the song's place on the piers.</summary>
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
