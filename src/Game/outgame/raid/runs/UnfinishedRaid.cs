using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.BorderBlockadeResultPayload;

/// <summary>
/// Keeps on the disk what the fight that goes on would be worth if it ended now. After a power cut, the next camp tells
/// the server of that, since the key is gone.
/// </summary>
sealed class UnfinishedRaid
{
    const string NoteKey = "border_blockade.unfinished_fight.v1.";
    const double SecondsBetween = 2;

    double _next;

    static KeyValueStore Store => Game.Of<KeyValueStore>();
    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    /// <summary>Call it in each step of the fight. It writes beside the game, and only now and then.</summary>
    public void Follow(BorderBlockadeService.PendingRunContext run)
    {
        if (run.scoreResult is not null || !Game.Current.Clock.IsRealOver(_next))
            return;
        Note(run);
        Store.FlushSoon();
    }

    /// <summary>Leaves the writing to the caller, who has more to write.</summary>
    public void Note(BorderBlockadeService.PendingRunContext run)
    {
        _next = Game.Current.Clock.RealTime + SecondsBetween;
        if (run.practice || run.attemptId.Length == 0)
            return;
        var note = new Payload
        {
            eventId = run.eventId,
            releaseChannel = run.releaseChannel,
            request = RaidReport.WriteSoFar(run),
        };
        Store.SetText(NoteKey + run.ownerUid, Game.Own<WireJson>().Write(note));
    }

    /// <summary>Call it when the result itself is on the disk.</summary>
    public static void Forget(string uid) => StoredJson.Delete(NoteKey + uid);

    /// <summary>Tells the server of a fight that has never come to its end.</summary>
    public static void Settle()
    {
        string uid = AuthRuntimeContext.Uid;
        if (uid.Length > 0 && Raid.PendingRun is null && StoredJson.Read<Payload>(NoteKey + uid) is { } note)
            Settle(uid, note).Watch("telling of a fight at the border that was cut off");
    }

    static async Task Settle(string uid, Payload note)
    {
        if (await RaidMessage.Leave(uid, note.eventId, note.releaseChannel, note.request))
            Forget(uid);
    }
}
