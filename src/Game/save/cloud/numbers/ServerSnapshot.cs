using System.Runtime.CompilerServices;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The numbers that the server keeps of a player beside the copy of his save: stages, levels, records and lessons.
/// </summary>
public static class ServerSnapshot
{
    const double LongestFlushSeconds = 8;

    /// <summary>
    /// Null without an answer. The server first hears of all that was won on this device, or its numbers would lack
    /// that.
    /// </summary>
    public static async Task<SaveSnapshotResponse?> FetchAsync()
    {
        try
        {
            await DurableOutboundQueue
                .FinishFlushAsync(AuthRuntimeContext.Uid)
                .WaitAsync(TimeSpan.FromSeconds(LongestFlushSeconds), Game.Current.Clock);
        }
        catch (TimeoutException)
        {
            Log.Info("[save] the server is asked for its numbers before it has heard of everything");
        }
        ServerAnswer<SaveSnapshotResponse> said = await BackendClient.Ask(
            BackendClients.Save.GetSnapshotAsync(CancellationToken.None)
        );
        if (said.Granted is { } answer)
            Game.Own<Questions>().Asked.AddOrUpdate(answer, said.Asked);
        return said.Granted;
    }

    /// <summary>Writes the answer into the save. Callers make sure first that the save is this account's.</summary>
    /// <param name="appliesHighest">Whether the number of cleared stages is taken too.</param>
    /// <param name="owner">If the save is this player's, the server also learns which lessons it lacks.</param>
    public static void Apply(SaveSnapshotResponse? answer, bool appliesHighest, string? owner)
    {
        if (answer?.serverFields is not { } told)
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool isSetBack =
            told.hasAdminProgressRollbackVersion && ProgressRollback.TryTake(save, told.adminProgressRollbackVersion);
        string? own = !string.IsNullOrEmpty(owner) && save.IsLocalOwnedBy(owner) ? owner : null;
        LessonRecords lessons = GameManager.Instance.LessonRecords;
        if (told.tutorialFlags is { } learnt)
            lessons.Take(learnt);
        if (own is not null)
            lessons.TellMissing(told.tutorialFlags);
        ReadTicket asked = Game.Own<Questions>().Asked.TryGetValue(answer, out object? known)
            ? (ReadTicket)known
            : RewardSettlement.CaptureReadTicket();
        new ServerNumbers(save, told, isSetBack).Take(appliesHighest, asked);
        if (own is not null)
            KarmaVeterans.Excuse(own, isKnownToServer: true);
        save.SaveAccountSoon();
    }

    /// <summary>When each answer was asked for, since answers may overtake each other.</summary>
    sealed class Questions
    {
        public ConditionalWeakTable<SaveSnapshotResponse, object> Asked { get; } = [];
    }
}
