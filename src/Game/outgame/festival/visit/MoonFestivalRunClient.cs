using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Tells the server that a song begins and how it ended, for which the server pays. Each message is written to the disk
/// before it is sent, and sent again under the same name if the answer was lost. So a song is paid exactly once, even
/// if the program was killed while it was played, and it never blocks the next one.
/// </summary>
public sealed class MoonFestivalRunClient
{
    const string KeyStart = "MoonFestival.Pending.v1.",
        DamagedKeyStart = "MoonFestival.Damaged.v1.",
        ModeId = "MoonFestival";
    const string InvalidArgument = "INVALID_ARGUMENT",
        FailedPrecondition = "FAILED_PRECONDITION";

    readonly string _uid = AuthRuntimeContext.Uid,
        _key;
    readonly RequestTurns _turns = Game.Own<Line>().Turns;
    Pending? _pending;

    /// <exception cref="InvalidOperationException">Nobody has signed in.</exception>
    public MoonFestivalRunClient()
    {
        if (_uid.Length == 0)
            throw new InvalidOperationException("Moon festival account required");
        _key = KeyStart + _uid;
        _pending = Restore();
    }

    public bool HasPending => _pending is not null;

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <summary>Settles a song during which the program ended, so that the player is still paid for it.</summary>
    /// <returns>False if there was none, or the server hasn't answered.</returns>
    public static async Task<bool> TrySettleLeft()
    {
        if (AuthRuntimeContext.Uid.Length == 0 || MoonFestivalPlayController.IsRunning)
            return false;
        var client = new MoonFestivalRunClient();
        return client.HasPending && (await BackendClient.Ask(client.RecoverAsync())).Problem is null;
    }

    /// <summary>Settles what is left of an earlier song, then begins this one.</summary>
    public Task BeginAsync(GenericEventStatus status, MoonCollectSettings settings, int songIndex, int level) =>
        _turns.Take(async () =>
        {
            if (_pending is not null)
                await RecoverCoreAsync();
            _pending = new()
            {
                start = new()
                {
                    eventId = status.eventId,
                    modeId = ModeId,
                    runId = "moon_" + Guid.NewGuid().ToString("N"),
                    trackParticipation = true,
                    moonFestival = new() { songId = settings.songs[songIndex].songId, difficulty = level },
                },
            };
            if (!Save())
            {
                _pending = null;
                throw new IOException("the song could not be written down");
            }
            await EnsureBegunAsync();
        });

    /// <summary>
    /// Writes down how the song ended. Only the first call for a song counts. If the disk is full, the result is still
    /// remembered until the program ends.
    /// </summary>
    /// <param name="elapsed">Seconds of the song that were played.</param>
    public void PrepareFinish(string reason, double elapsed, int score)
    {
        if (_pending is not { start: { } start, finish: null } pending)
            return;
        if (!double.IsFinite(elapsed) || elapsed < 0)
        {
            reason = EventRunEnd.Left;
            elapsed = 0;
            score = 0;
        }
        pending.finish = new()
        {
            eventId = start.eventId,
            runId = start.runId,
            reason = reason,
            score = score,
            moonFestivalResult = new() { elapsed = elapsed },
        };
        Save();
    }

    /// <summary>Tells the server how the song ended. After a failure it can be called again.</summary>
    public Task<GenericEventResponse> FinishAsync() => _turns.Take(FinishCoreAsync);

    /// <summary>Settles what is left of an earlier song. Does nothing while one is played.</summary>
    public Task RecoverAsync() =>
        _turns.Take(async () =>
        {
            // While this one waited for its turn, another client may have settled it, or begun the next song.
            _pending = MoonFestivalPlayController.IsRunning ? null : Restore();
            if (_pending is not null)
                await RecoverCoreAsync();
        });

    /// <summary>
    /// Settles a song of which only the beginning is known. If the server refuses it for good, it is forgotten:
    /// otherwise no other song could ever begin.
    /// </summary>
    async Task RecoverCoreAsync()
    {
        PrepareFinish(EventRunEnd.Left, 0, 0);
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(FinishCoreAsync());
        if (IsGivenUp(answer))
            Forget();
        else
            answer.OrFail();
    }

    async Task EnsureBegunAsync()
    {
        if (_pending is not { begun: false, start: { } start } pending)
            return;
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
            BackendClients.GenericEvent.BeginRunAsync(start, CancellationToken.None)
        );
        if (answer.Refused is InvalidArgument or FailedPrecondition)
            Forget();
        answer.OrFail();
        pending.begun = true;
        Save();
    }

    async Task<GenericEventResponse> FinishCoreAsync()
    {
        if (_pending is not { finish: { } finish } pending)
            throw new InvalidOperationException("Moon festival result missing");
        await EnsureBegunAsync();
        ServerAnswer<GenericEventResponse> said = await BackendClient.Ask(
            BackendClients.GenericEvent.SettleRunAsync(finish, CancellationToken.None)
        );
        GenericEventResponse answer = said.Refused == InvalidArgument ? await AbandonAsync(pending) : said.OrFail();
        Forget();
        return answer;
    }

    /// <summary>Settles a song whose result the server doesn't accept as one that the player has left.</summary>
    async Task<GenericEventResponse> AbandonAsync(Pending pending)
    {
        pending.finish = new()
        {
            eventId = pending.start!.eventId, // Only a song with its start can have a result.
            runId = pending.start.runId,
            reason = EventRunEnd.Left,
            moonFestivalResult = new(),
        };
        Save();
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
            BackendClients.GenericEvent.SettleRunAsync(pending.finish, CancellationToken.None)
        );
        return IsGivenUp(answer) ? new() : answer.OrFail();
    }

    /// <summary>The server has refused for good, so another try is useless.</summary>
    static bool IsGivenUp(ServerAnswer<GenericEventResponse> answer) =>
        answer.Problem is BackendApiException { IsForGood: true, IsFeatureDisabledError: false };

    Pending? Restore()
    {
        string json = Store.GetText(_key);
        if (json.Length == 0)
            return null;
        Pending? kept;
        try
        {
            kept = Game.Own<WireJson>().Read<Pending>(json);
        }
        catch (WireJsonException problem)
        {
            Log.Warning("[MoonFestival] what was left of a song can't be read and is set aside: " + problem.Message);
            Store.SetText(DamagedKeyStart + _uid, json);
            Store.Delete(_key);
            Store.Flush();
            return null;
        }
        if (kept is not { start: { eventId.Length: > 0, runId.Length: > 0 } })
            return null;
        if (!HasPreparedFinish(kept))
            kept.finish = null;
        return kept;
    }

    static bool HasPreparedFinish(Pending pending) =>
        pending
            is {
                start: { } start,
                finish:
                {
                    moonFestivalResult: not null,
                    reason: EventRunEnd.Completed or EventRunEnd.Defeated or EventRunEnd.Left
                } finish
            }
        && finish.eventId == start.eventId
        && finish.runId == start.runId;

    void Forget()
    {
        _pending = null;
        Save();
    }

    /// <returns>False if it couldn't be written to the disk.</returns>
    bool Save()
    {
        if (_pending is null)
            Store.Delete(_key);
        else
            Store.SetText(_key, Game.Own<WireJson>().Write(_pending));
        return Store.Flush();
    }

    /// <summary>A song as it is kept on the disk.</summary>
    public sealed class Pending
    {
        public GenericEventRequest? start;
        public GenericEventRequest? finish;

        /// <summary>The server knows of the song.</summary>
        public bool begun;
    }

    /// <summary>Shared by all clients of a game, so that they send their messages one after the other.</summary>
    sealed class Line
    {
        public RequestTurns Turns { get; } = new();
    }
}
