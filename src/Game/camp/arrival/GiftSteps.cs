using System.Collections;
using Engine;
using OutGame.Boot;

/// <summary>
/// Opens the board of daily gifts for each season that has something to take, one after the other. The next one waits
/// until the player has read what the last one gave him.
/// </summary>
public sealed class GiftSteps(GameManager game, InputHold hold, NewThings news)
{
    const float LongestVisitSeconds = 180,
        LongestDecisionSeconds = 5;

    bool _isOpening;

    static IDailyGifts? Gifts => Game.Find<IDailyGifts>();
    static PreloadSessionCache Loaded => PreloadSessionCache.Instance;

    public IEnumerator Co_CampEntryAttendanceStep()
    {
        hold.Reach(GameManager.CampEntryPhase.EntryChecks);
        if (Gifts is { } gifts)
            yield return Co_OpenAll(gifts);
        // The hud may be gone by now, together with its scene.
        if (SaveLoadDataManager.Instance.UnlockDailyAttendanceCampIcon(save: true))
            FixedCanvasManager.InstanceOrNone?.RefreshCampPanelVisibility();
    }

    /// <summary>
    /// Called when a gift was taken. If the player had opened that board himself, the others that still wait follow it.
    /// </summary>
    public void OpenRest()
    {
        if (!_isOpening && Loaded.DailyGifts is { Count: > 0 } && Gifts is { } gifts)
            game.Run(Co_OpenAll(gifts));
    }

    IEnumerator Co_OpenAll(IDailyGifts gifts)
    {
        _isOpening = true;
        try
        {
            yield return Co_WaitUntilClosed(gifts);
            IEnumerator? visit;
            do
            {
                visit = null;
                yield return news.Co_Show(
                    new(() => visit = OpenNext(gifts))
                    {
                        IsThere = static () => Loaded.DailyGifts is not { Count: 0 },
                        IsUndecided = static () => Loaded.DailyGifts is null,
                        LongestDecisionSeconds = LongestDecisionSeconds,
                    }
                );
            } while (visit is not null);
        }
        finally
        {
            _isOpening = false;
        }
    }

    /// <returns>Null when nothing has opened.</returns>
    IEnumerator? OpenNext(IDailyGifts gifts)
    {
        // Without an answer by now there is none for this arrival, and the next ones don't wait for it again.
        List<DailyService.DailyGiftStatus> waiting = Loaded.DailyGifts ??= [];
        while (waiting.Count > 0)
        {
            DailyService.DailyGiftStatus next = waiting[0];
            waiting.RemoveAt(0);
            gifts.Open(next);
            if (gifts.IsOpen)
                return Co_WaitUntilClosed(gifts);
        }
        return null;
    }

    /// <summary>
    /// Also waits for the reward. No popup is open before that comes, so play has to be stopped here.
    /// </summary>
    IEnumerator Co_WaitUntilClosed(IDailyGifts gifts)
    {
        object pause = new();
        game.StopPlay(pause);
        try
        {
            yield return Wait.While(
                () => gifts.IsOpen || PopupCanvasManager.Instance.rewards.IsWithPlayer,
                LongestVisitSeconds
            );
        }
        finally
        {
            game.ResumePlay(pause);
        }
    }
}
