using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Breaks: the song is held while the options are open or another window is in front, and goes on after a countdown.
/// </summary>
public sealed partial class MoonFestivalPlayController
{
    const int CountdownSeconds = 3;

    /// <summary>
    /// Waits until the options are closed, counts down and lets the song go on. Null while there is no break.
    /// </summary>
    Routine? _break;

    /// <summary>The options while they are open during a break.</summary>
    SettingsPopupUI? _options;

    /// <summary>Keeps the game's popups in front of the song while one of them is needed.</summary>
    PopupLoan? _loan;

    /// <summary>Shows that the game waits for the server; null when it doesn't.</summary>
    SlowWait? _serverWait;

    bool IsApplicationActive => Game.Application is { IsPaused: false, HasFocus: true };

    bool CanOpenOptions => MayLeave && _break is null;

    /// <summary>
    /// The player can leave at any time, except while the server is being asked or his result is shown.
    /// </summary>
    bool MayLeave => _request != Request.UnderWay && (_part != Part.Ending || _request == Request.Failed);

    /// <summary>Another window was in front, so the song was held without a break. Now the player is back.</summary>
    bool IsBackFromElsewhere =>
        _break is null && IsApplicationActive && _request != Request.UnderWay && _part != Part.Ending && IsHeld;

    /// <summary>The song is held and could go on.</summary>
    bool IsHeld => _session is { PlayPaused: true, AudioRestartRequired: false, PlayRun.Finished: false };

    void ListenToApplication()
    {
        Game.Application.Paused += HandleApplicationActivity;
        Game.Application.FocusLost += HandleApplicationActivity;
        _optionsKey = Game.Of<Input>().Add(this, "song-options", Key.Escape, Key.ControllerStart);
    }

    void StopListeningToApplication()
    {
        Game.Application.Paused -= HandleApplicationActivity;
        Game.Application.FocusLost -= HandleApplicationActivity;
    }

    void OpenOptions()
    {
        UIManager stack = UIManager.Instance;
        if (!CanOpenOptions || stack.IsTransitioning || _session is not { } session || _hud is not { } hud)
            return;
        bool wasPaused = session.PlayPaused;
        try
        {
            SettingsPopupUI options = Popups.Get<SettingsPopupUI>();
            _options = options;
            _loan = new(PopupCanvasManager.Instance, MoonFesUI.Order + 1, options);
            options.SetReturnToCampOverride(ReturnToCampFromOptions, "festival.leave");
            session.PausePlay();
            hud.SetOptionsVisible(true);
            hud.SetInputEnabled(false);
            Sfx.Play(SfxId.UI_PopupSmallOpen);
            stack.OpenPopup(options);
            _break = Run(Co_Break());
        }
        catch (Exception problem)
        {
            RestoreOptionsLayer();
            if (!wasPaused && session is { PlayPaused: true, AudioRestartRequired: false })
                session.TogglePlayPause();
            Log.Warning("[MoonFestival] options open: " + problem.Message);
            RefreshView();
        }
    }

    /// <summary>The player gives up the song.</summary>
    void ReturnToCampFromOptions()
    {
        if (!MayLeave)
            return;
        _part = Part.Ending;
        // Stopped but not forgotten: the break lasts until the visit is over, so the options can't be opened again.
        _break?.Stop();
        TransitionCanvasManager.Instance.TransitionMoonEvent(Close);
    }

    IEnumerator Co_Break()
    {
        yield return null;
        while (
            _options is { IsAlive: true } options
            && (options.IsOpen || options.Object.IsActive || UIManager.Instance.IsTransitioning)
        )
            yield return null;
        RestoreOptionsLayer();
        while (!IsApplicationActive)
            yield return null;
        if (_part != Part.Ending && IsHeld && _hud is { } hud)
        {
            hud.countdown.Object.IsOn = true;
            for (int left = CountdownSeconds; left > 0; left--)
            {
                hud.countdown.Value = $"{left}";
                yield return Wait.RealSeconds(1);
            }
            hud.countdown.Object.IsOn = false;
        }
        if (_part != Part.Ending && IsHeld)
            _session?.TogglePlayPause();
        _break = null;
    }

    /// <summary>Ends a break at once, without a countdown. The song stays held.</summary>
    void EndBreak()
    {
        _break?.Stop();
        _break = null;
        if (_hud is { IsAlive: true } hud)
            hud.countdown.Object.IsOn = false;
        RestoreOptionsLayer();
    }

    /// <summary>Puts the game's popups back behind the song.</summary>
    void RestoreOptionsLayer()
    {
        if (_options is { IsAlive: true } options)
            options.SetReturnToCampOverride(null);
        _options = null;
        if (_hud is { IsAlive: true } hud)
            hud.SetOptionsVisible(false);
        _loan?.GiveBack();
        _loan = null;
    }

    /// <summary>Holds the song while the game's window isn't in front. <see cref="Update"/> lets it go on.</summary>
    void HandleApplicationActivity()
    {
        if (IsApplicationActive)
            return;
        _session?.PausePlay();
        // A countdown is broken off, and another one begins when the player is back.
        if (_break is not null && _options is null)
            EndBreak();
    }

    void ShowServerLoading()
    {
        if (_hud is not { } hud)
            return;
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        _loan ??= new(popups, MoonFesUI.Order + 1, spared: null);
        hud.SetPopupCanvasVisible(true);
        _serverWait = new SlowWait(0);
    }

    void HideServerLoading()
    {
        if (_serverWait is not { } wait)
            return;
        _serverWait = null;
        wait.Dispose();
        RestoreOptionsLayer();
    }
}
