using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// If the game was closed during a run, asks the player at the next start whether it goes on, and brings him back into
/// its room. Until he has answered nothing is saved. Then the run goes on or is given up, and the game is saved again.
/// </summary>
public sealed class InterruptedRun(GameManager game)
{
    const float LongestPullSeconds = 3,
        LongestCheckSeconds = 6,
        HoldSeconds = 0.5f;

    Routine? _asking;

    /// <summary>
    /// Asks in the camp that was built in place of the run. Nothing begins there, and nothing is saved, before the
    /// player has answered.
    /// </summary>
    public void Ask() => _asking = game.Run(Co_Ask());

    /// <summary>Called when the scene goes. The next camp asks again.</summary>
    public void StopAsking() => _asking?.Stop();

    /// <summary>Builds the run that the save holds, under a cover.</summary>
    public void GoOn() => game.RunStart.Leave(game.RunStart.GoOn, HoldSeconds);

    IEnumerator Co_Ask()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        game.StopPlay(this);
        try
        {
            // Whoever has won comes straight to his result.
            bool? answer = save.Continues.IsWon || IsFirstRun(save) ? true : null;
            while (answer is null && !game.IsRoomSeen)
                yield return null;
            if (answer is null && BackendEndpoints.IsElsewhere)
                yield return Co_HearOfOthers(save);
            // Whoever hasn't learnt the camp does so first, and his run is given up.
            if (answer is null && save.IsCampTutorialDone)
                yield return Co_AskPlayer(save, goesOn => answer = goesOn);
            // The player has closed the game in place of an answer. The next start asks again.
            if (answer is null && save.Continues.Waiting is not null && game.Game.Application.IsQuitting)
                yield break;
            if (answer == true)
                yield return Co_CheckAgain(save);
            if (answer == true && save.Continues.TryBegin())
            {
                yield return save.SaveToDisk();
                GoOn();
            }
            else
                GiveUp(save);
        }
        finally
        {
            game.ResumePlay(this);
        }
    }

    /// <summary>
    /// Whether it is the run on which a newcomer has set out from the fire, and the server hasn't heard of that yet.
    /// Newcomers aren't asked, and he has nothing left to learn in the camp, so he goes on.
    /// </summary>
    static bool IsFirstRun(SaveLoadDataManager save) =>
        save is { IsCampTutorialDone: false, IsCampBonfireInteractCompleted: true };

    /// <summary>
    /// Asks until there is an answer, also when something else has closed the question. While the player has another
    /// screen open, such as the settings, it waits. Ends without an answer if the run has gone meanwhile, since the
    /// server may refuse it.
    /// </summary>
    IEnumerator Co_AskPlayer(SaveLoadDataManager save, Action<bool> answered)
    {
        bool isAnswered = false;
        while (!isAnswered && save.Continues.Waiting is { } kept && !game.Game.Application.IsQuitting)
        {
            if (
                Popups.Get<ContinuePopup>() is { IsOpen: false } question
                && UIManager.Instance.CurrentOpenPopup is null
            )
                question.Ask(
                    Continues.Left(kept.activeRun),
                    isFromElsewhere: save.Local.serverCopy.fromRun == kept.activeRun.runId,
                    goesOn =>
                    {
                        isAnswered = true;
                        answered(goesOn);
                    }
                );
            yield return null;
        }
        if (save.Continues.Waiting is not null)
            yield break;
        // The run has gone, so there is nothing left to answer.
        Popups.Get<ContinuePopup>().Close();
        Popups.Get<GiveUpPopup>().Close();
    }

    /// <summary>The player may have thought about his answer for an hour, and played on elsewhere meanwhile.</summary>
    IEnumerator Co_CheckAgain(SaveLoadDataManager save)
    {
        if (!BackendEndpoints.IsElsewhere)
            return Co_Check(save, LongestCheckSeconds);
        GameCloudSaveAdapter.Instance.PullAgain();
        return Co_HearOfOthers(save);
    }

    /// <summary>
    /// Waits for news of the player's other machines, where he may have ended the run or come further. Without a
    /// connection this ends after a moment.
    /// </summary>
    IEnumerator Co_HearOfOthers(SaveLoadDataManager save)
    {
        yield return Wait.While(
            static () => !NetConnectivity.IsDefinitelyOffline && !GameCloudSaveAdapter.Instance.IsPullCompleted,
            LongestPullSeconds
        );
        // A save that comes from elsewhere ends this game, and the next one asks.
        while (GameCloudSaveAdapter.Instance.IsExchanging)
            yield return null;
        if (GameCloudSaveAdapter.Instance.BuildLastPullResult() is { fetchSucceeded: true })
            yield return Co_Check(save, LongestPullSeconds);
    }

    /// <summary>Drops the run if the server says that it can't go on here.</summary>
    IEnumerator Co_Check(SaveLoadDataManager save, float longestSeconds)
    {
        if (save.Continues.Waiting is not { activeRun.runId: var runId })
            yield break;
        using var wait = new SlowWait(0);
        using var patience = new CancellationTokenSource();
        try
        {
            Task<ServerRunCheck.Answer> check = ServerRunCheck.Ask(runId, patience.Token);
            yield return Wait.Ended(check, longestSeconds);
            if (!check.IsCompletedSuccessfully || check.Result == ServerRunCheck.Answer.GoesOn)
                yield break;
            Log.Info($"[Continue] the server says {check.Result} of run {ShortName(runId)}");
            save.Continues.Forget();
            if (check.Result == ServerRunCheck.Answer.BelongsToAnother)
                PopupCanvasManager.Instance.ShowSystemMessage(
                    "gm_continue_authority_mismatch",
                    SystemMessages.UsualSeconds
                );
        }
        finally
        {
            patience.Cancel();
        }
    }

    /// <summary>Gives up the run that waits. The hero is in the camp already.</summary>
    void GiveUp(SaveLoadDataManager save)
    {
        if (save.Continues.Waiting is { } kept)
            RunEndMessages.GiveUp(kept.activeRun);
        save.Continues.Forget();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        RunSettlement.SettleLeft();
        game.Arrival.Begin();
        GameCloudSaveAdapter.Instance.TakeSkipped();
    }

    static string ShortName(string runId) => runId.Length > 6 ? runId[^6..] : runId;
}
