using Engine;

/// <summary>The way from the chosen song into a visit, which a cover hides.</summary>
public sealed partial class MoonFestivalPopupController
{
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

    /// <summary>Builds the visit once a cover hides the screen, and returns when the cover is gone.</summary>
    async Task<MoonFestivalPlayController> EnterUnderCover()
    {
        var built = new TaskCompletionSource<MoonFestivalPlayController>();
        var isOpen = new TaskCompletionSource();
        TransitionCanvasManager.Instance.TransitionMoonEvent(
            () =>
            {
                try
                {
                    built.SetResult(Enter());
                }
                catch (Exception problem)
                {
                    built.SetException(problem);
                }
            },
            isOpen.SetResult,
            Game.Of<Texts>().Get("UI_Event_MoonFestival_Name")
        );
        await isOpen.Task;
        return await built.Task;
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
