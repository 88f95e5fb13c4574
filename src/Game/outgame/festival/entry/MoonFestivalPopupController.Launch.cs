using Engine;

/// <summary>The way from the chosen song into a visit, which a cover hides.</summary>
public sealed partial class MoonFestivalPopupController
{
    static readonly TimeSpan _look = TimeSpan.FromMilliseconds(50);

    void Launch() => LaunchAsync().Watch("entering the moon festival");

    async Task LaunchAsync()
    {
        // The festival may have ended since the button was shown, or have nothing more to give.
        if (!EventActive || Status is not { minigameRewardsAvailable: true } || MoonFestivalPlayController.IsRunning)
            return;
        _errorKey = null;
        _launching = true;
        Apply();
        _preview.Stop(restoresMusic: false);
        try
        {
            MoonFestivalPlayController play = await EnterUnderCover();
            await play.BeginAsync();
        }
        catch (Exception problem)
        {
            Log.Warning("[MoonFestival] open failed: " + problem.Message);
            _errorKey = "UI_Auth_RequestFailed_Info";
        }
        // The music comes back even when the list is gone by now.
        _preview.Stop(restoresMusic: true);
        if (!IsAlive)
            return;
        _launching = false;
        if (_errorKey is null)
            Apply();
        else
            ReopenEntry();
    }

    /// <summary>
    /// Builds the visit once a cover hides the screen, and returns when the cover is gone. Fails if that takes too
    /// long, since a cover that was replaced by another one never calls back.
    /// </summary>
    async Task<MoonFestivalPlayController> EnterUnderCover()
    {
        MoonFestivalPlayController? play = null;
        Exception? problem = null;
        bool isTooLate = false,
            isSeen = false;
        TransitionCanvasManager.Instance.TransitionMoonEvent(
            () =>
            {
                if (isTooLate)
                    return;
                try
                {
                    play = Enter();
                }
                catch (Exception failure)
                {
                    problem = failure;
                }
            },
            () => isSeen = true,
            Game.Of<Texts>().Get("UI_Event_MoonFestival_Name")
        );
        double latest = Clock.RealTime + MoonFestivalPlayController.LongestCoverSeconds;
        while (!isSeen && !Clock.IsRealOver(latest))
            await Task.Delay(_look, Clock);
        isTooLate = true;
        if (isSeen && play is { IsAlive: true })
            return play;
        if (play is { IsAlive: true })
            play.Object.Destroy();
        throw problem ?? new TimeoutException("the cover was lost");
    }

    /// <summary>Builds the visit in place of the entry and its scenery.</summary>
    MoonFestivalPlayController Enter()
    {
        if (!IsActive || _entry is not { IsOpen: true } || Status is not { } status)
            throw new OperationCanceledException("입장 화면이 닫혔습니다.");
        HideWater();
        MoonFestivalPlayController play = MoonFestivalPlayController.Create(
            eventResources,
            status,
            SelectedSongIndex,
            SelectedDifficulty,
            hasReadResult =>
            {
                if (!IsActive)
                    return;
                Refresh();
                if (hasReadResult)
                    ReopenEntry();
            }
        );
        CloseEntry();
        return play;
    }
}
