using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>A song waits while the player does something else, and goes on after 3, 2, 1.</summary>
public sealed partial class MoonFestivalPlayController
{
    const int CountdownSeconds = 3;

    SettingsPopupUI? _options;
    PopupLoan? _loan;
    PopupCanvasManager? _loadingOwner;
    InputAction? _optionsKey;
    Routine? _resumeRoutine;
    bool _resumeAfterInterruption;

    bool IsApplicationActive => Game.Application is { IsPaused: false, HasFocus: true };

    bool CanOpenOptions => MayLeave && !_resuming;

    /// <summary>The player can leave at any time but while a song is being settled.</summary>
    bool MayLeave => !_closed && _request != Request.UnderWay && (_part != Part.Ending || _request == Request.Failed);

    bool CanResumeAfterInterruption =>
        _resumeAfterInterruption
        && IsApplicationActive
        && _request != Request.UnderWay
        && _part != Part.Ending
        && !_resuming
        && IsWaiting;

    /// <summary>The song is held and could go on.</summary>
    bool IsWaiting => _session is { PlayPaused: true, AudioRestartRequired: false, PlayRun.Finished: false };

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
            _loan ??= new(PopupCanvasManager.Instance, MoonFesUI.Order + 1, options);
            options.SetReturnToCampOverride(ReturnToCampFromOptions, "festival.leave");
            session.PausePlay();
            _resuming = true;
            hud.SetOptionsVisible(true);
            hud.SetInputEnabled(false);
            Sfx.Play(SfxId.UI_PopupSmallOpen);
            stack.OpenPopup(options);
            _resumeRoutine = Run(Co_ResumeAfterOptions());
        }
        catch (Exception problem)
        {
            RestoreOptionsLayer();
            _resuming = false;
            _options = null;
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
        _session?.PausePlay();
        _resumeRoutine?.Stop();
        _resumeRoutine = null;
        TransitionCanvasManager.Instance.TransitionMoonEvent(Close);
        Run(Co_Unless(() => _closed, Close));
    }

    void BeginResume()
    {
        _resumeAfterInterruption = false;
        _resuming = true;
        _resumeRoutine = Run(Co_ResumeAfterOptions());
    }

    IEnumerator Co_ResumeAfterOptions()
    {
        yield return null;
        while (
            _options is { IsAlive: true } options
            && (options.IsOpen || options.Object.IsActive || UIManager.Instance.IsTransitioning)
        )
            yield return null;
        RestoreOptionsLayer();
        _options = null;
        while (!IsApplicationActive)
            yield return null;
        if (_part != Part.Ending && IsWaiting && _hud is { } hud)
        {
            hud.countdown.Object.IsOn = true;
            for (int left = CountdownSeconds; left > 0; left--)
            {
                hud.countdown.Value = $"{left}";
                yield return Wait.RealSeconds(1);
            }
            hud.countdown.Object.IsOn = false;
        }
        if (_part != Part.Ending && IsWaiting)
            _session?.TogglePlayPause();
        _resumeAfterInterruption = false;
        _resuming = false;
        _resumeRoutine = null;
    }

    void CancelResume()
    {
        _resumeRoutine?.Stop();
        if (_hud is { IsAlive: true } hud)
            hud.countdown.Object.IsOn = false;
        RestoreOptionsLayer();
        _resumeRoutine = null;
        _resuming = false;
        _options = null;
    }

    void RestoreOptionsLayer()
    {
        if (_options is { IsAlive: true } options)
            options.SetReturnToCampOverride(null);
        if (_hud is { IsAlive: true } hud)
            hud.SetOptionsVisible(false);
        _loan?.GiveBack();
        _loan = null;
    }

    /// <summary>The song waits while its window isn't in front, and goes on by itself afterwards.</summary>
    void HandleApplicationActivity()
    {
        if (IsApplicationActive || _session is not { } session)
            return;
        session.PausePlay();
        _resumeAfterInterruption = session.PlayPaused;
        // A countdown begins anew later. With the options open there is none yet.
        if (_resuming && _options is null)
            CancelResume();
    }

    void ShowServerLoading()
    {
        if (_loadingOwner is not null || _hud is not { } hud)
            return;
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        _loan ??= new(popups, MoonFesUI.Order + 1, spared: null);
        hud.SetPopupCanvasVisible(true);
        _loadingOwner = popups;
        popups.loading.Show();
    }

    void HideServerLoading()
    {
        if (_loadingOwner is not { } popups)
            return;
        _loadingOwner = null;
        if (popups.IsAlive)
            popups.loading.Hide();
        RestoreOptionsLayer();
    }
}
