using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Holds a song while the options are open or the game's window isn't in front. Before it goes on, it
/// counts from three to one.
/// </summary>
sealed class SongBreak
{
    const int CountdownSeconds = 3;

    readonly Application _application = Game.Current.Application;
    readonly Component _visit;
    readonly MoonCollectSession _session;
    readonly MoonFesUI _screen;
    Routine? _options,
        _countdown;

    /// <param name="visit">Runs the breaks, which end with it.</param>
    public SongBreak(Component visit, MoonCollectSession session, MoonFesUI screen)
    {
        _visit = visit;
        _session = session;
        _screen = screen;
        _application.Paused += HoldIfAway;
        _application.FocusLost += HoldIfAway;
    }

    public bool IsOn => _options is { HasEnded: false } || _countdown is { HasEnded: false };

    bool IsAway => _application is not { IsPaused: false, HasFocus: true };

    /// <summary>The song is held and could go on.</summary>
    bool IsHeld => _session is { PlayPaused: true, AudioRestartRequired: false, PlayRun.Finished: false };

    /// <param name="leave">What the button does that leads back to the camp.</param>
    public void OpenOptions(Action leave)
    {
        if (!IsOn && !UIManager.Instance.IsTransitioning)
            _options = _visit.Run(Co_ShowOptions(leave));
    }

    /// <summary>Lets a held song go on once nothing is in front of it any more. Call it in each step.</summary>
    public void Step()
    {
        if (!IsOn && !IsAway && IsHeld)
            _countdown = _visit.Run(Co_CountIn());
    }

    /// <summary>
    /// Holds the song if the player looks elsewhere. A countdown is broken off, and another one begins when he is back.
    /// </summary>
    public void HoldIfAway()
    {
        if (!IsAway)
            return;
        _session.PausePlay();
        _countdown?.Stop();
    }

    /// <summary>No more breaks, since the visit is over.</summary>
    public void End()
    {
        _application.Paused -= HoldIfAway;
        _application.FocusLost -= HoldIfAway;
        _options?.Stop();
        _countdown?.Stop();
    }

    IEnumerator Co_ShowOptions(Action leave)
    {
        SettingsPopupUI options = Popups.Get<SettingsPopupUI>();
        using var shown = new SongPopups(_screen, options);
        bool leaves = false;
        options.SetReturnToCampOverride(
            () =>
            {
                leaves = true;
                leave();
            },
            "festival.leave"
        );
        try
        {
            _session.PausePlay();
            Sfx.Play(SfxId.UI_PopupSmallOpen);
            UIManager.Instance.OpenPopup(options);
            yield return null;
            // Whoever leaves doesn't see the song again: it stays hidden until the visit is over.
            while (
                leaves
                || options is { IsAlive: true }
                    && (options.IsOpen || options.Object.IsActive || UIManager.Instance.IsTransitioning)
            )
                yield return null;
        }
        finally
        {
            if (options.IsAlive)
                options.SetReturnToCampOverride(null);
        }
    }

    IEnumerator Co_CountIn()
    {
        Text countdown = _screen.countdown;
        countdown.Object.IsOn = true;
        try
        {
            for (int left = CountdownSeconds; left > 0; left--)
            {
                countdown.Value = $"{left}";
                yield return Wait.RealSeconds(1);
            }
            _session.TogglePlayPause();
        }
        finally
        {
            if (countdown.IsAlive)
                countdown.Object.IsOn = false;
        }
    }
}
