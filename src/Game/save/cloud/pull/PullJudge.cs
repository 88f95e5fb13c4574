using Engine;
using OutGame.Auth;

/// <summary>
/// Reads an answer of the server, and finds out the <see cref="PullFacts"/> from both saves, and from the server if
/// they aren't enough.
/// </summary>
static class PullJudge
{
    /// <summary>Called with each answer of the server.</summary>
    /// <param name="answer">Null when the server couldn't be reached.</param>
    /// <param name="isForced">See <see cref="PullFacts.IsForced"/>.</param>
    /// <param name="prefersCopy">See <see cref="PullFacts.PrefersCopy"/>.</param>
    public static async Task<PulledSave> Hear(
        SaveLoadDataManager save,
        string uid,
        SaveSnapshotResponse? answer,
        bool isForced = false,
        bool prefersCopy = false
    )
    {
        string owner = save.LocalOwnerUid;
        bool isStrangers = owner.Length > 0 && owner != uid;
        (GameSaveData? there, string? problem) = await Read(
            save.Text,
            answer?.json,
            isStrangers ? NewSave.Create() : save.CurrentGameData // Nothing of a stranger's gets into his save.
        );
        string? endedRun = there is null ? null : await FindEnded(save, there);
        // Nothing may wait below this line. The player can answer at any moment whether his old run goes on, and the
        // facts have to fit each other.

        // Whatever is decided, copies from here that the server has refused count no more.
        if (there is not null && !isStrangers)
            save.Copies.GoBack(there);
        // This includes a run that waits for the player's answer while a camp is played in its place.
        GameSaveData here = save.Checkpoints.ToKeep();
        Handover? handover = there is null ? null : new(here, there);
        var facts = new PullFacts(
            HasNothingOfHis: isStrangers || owner.Length == 0 && !SaveMerge.HasPlayed(here),
            HasAnswer: answer is not null && problem is null,
            HasText: there is not null,
            HasProgress: answer is { hasRestorableState: true },
            IsForced: isForced,
            HasRun: here.activeRun.runInProgress
                && here.activeRun.runId != endedRun
                && handover is not { IsLeftBehind: true }
                && !IsTaughtInVain(here, there),
            IsAsked: save.Continues.IsNormalWaiting,
            HasEndedHere: handover is { HasEndedHere: true },
            HasEndedThere: handover is { HasEndedThere: true },
            HasNewerRun: handover is { IsFurtherThere: true },
            PrefersCopy: prefersCopy,
            IsFirstOfLink: LinkedSave.IsKeptOf(uid)
        );
        return new(save, uid, facts, there)
        {
            IsStrangers = isStrangers,
            Answer = answer,
            Problem = problem,
        };
    }

    /// <summary>Whether he has his first lessons here, and has had them elsewhere. Nobody goes on with those.</summary>
    static bool IsTaughtInVain(GameSaveData here, GameSaveData? there) =>
        here.activeRun.progress.currentStage == StageType.Tutorial && there is { server.tutorialDone: true };

    /// <summary>
    /// Returns the save in the text, or why it can't be read. The other device may have a newer version of the game, so
    /// the server keeps such a text: it goes on refusing copies from here until this device can read what it has.
    /// </summary>
    static async Task<(GameSaveData? There, string? Problem)> Read(SaveText text, string? json, GameSaveData here)
    {
        if (string.IsNullOrEmpty(json))
            return default;
        GameSaveData? there;
        try
        {
            there = await SideWork.Run(() => SaveMerge.Read(text, json, here));
        }
        catch (WireJsonException problem)
        {
            return (null, problem.Message);
        }
        if (there is null)
            return (null, "The text holds no save.");
        if (await IsPaidUnheard(there.activeRun))
            PaidRun.Know(there.activeRun);
        return (there, null);
    }

    /// <summary>
    /// The run about which the player is asked here, if the server says that it has ended elsewhere. It needn't be
    /// asked about one that has gone on in the other save.
    /// </summary>
    static async Task<string?> FindEnded(SaveLoadDataManager save, GameSaveData there)
    {
        if (!save.Continues.IsNormalWaiting)
            return null;
        GameSaveData here = save.Checkpoints.ToKeep();
        if (new Handover(here, there).IsLeftBehind)
            return null;
        string run = here.activeRun.runId;
        return await ServerRunCheck.Ask(run, CancellationToken.None) == ServerRunCheck.Answer.GoesOn ? null : run;
    }

    /// <summary>
    /// Whether the run was paid for, though the save doesn't say so yet: the other device may have lost its power
    /// before it had heard the answer.
    /// </summary>
    static async Task<bool> IsPaidUnheard(ActiveRunData run) =>
        run is { runInProgress: true, runId.Length: > 0, runStartedAtTicks: <= 0 }
        && await ServerRunCheck.IsPaid(run.runId);
}
