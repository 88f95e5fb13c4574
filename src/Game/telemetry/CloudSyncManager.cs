using System.Collections;
using System.Net.Http.Headers;
using System.Text;
using Engine;
using OutGame.Backend;

/// <summary>
/// Sends news of a run to an address from the settings, for a page that follows runs. The game itself has no such page,
/// so nothing in it calls this yet. News go out in order; those that still wait when the game closes are lost. Saves
/// have another way: <see cref="SaveCopies"/>.
/// </summary>
public sealed class CloudSyncManager : Singleton<CloudSyncManager>
{
    /// <summary>The setting that holds the address, which must be as safe as that of the server.</summary>
    public const string AddressKey = "progress.endpoint";

    const float FlushInterval = 10,
        RestSeconds = 2,
        LongestPostSeconds = 15;

    readonly Queue<PendingCmd> _queue = new();
    double _nextFlushAt;
    Routine? _flush;

    static string Address => Game.Of<KeyValueStore>().GetText(AddressKey).TrimEnd('/');

    public void EnqueueAdvanceFloor(int chapter, int stageIndex, int fromFloor, int toFloor)
    {
        if (!BackendEndpoints.IsSafe(Address))
            return;
        _queue.Enqueue(
            new()
            {
                type = "advance_floor",
                json = Game.Own<WireJson>()
                    .Write(
                        new AdvancedFloor
                        {
                            chapter = chapter,
                            stageIndex = stageIndex,
                            fromFloor = fromFloor,
                            toFloor = toFloor,
                        }
                    ),
            }
        );
        _nextFlushAt = Clock.Time + FlushInterval;
    }

    protected override void Update()
    {
        // Waits for a slow post, or the same command would be sent twice.
        if (_queue.Count == 0 || !Clock.IsOver(_nextFlushAt) || _flush is { HasEnded: false })
            return;
        _nextFlushAt = Clock.Time + FlushInterval;
        _flush = Run(Co_Flush());
    }

    IEnumerator Co_Flush()
    {
        while (_queue.TryPeek(out PendingCmd? next) && BackendEndpoints.IsSafe(Address))
        {
            string url = $"{Address}/progress/{next.type}";
            Task<ServerReply> posted = Game.Of<ServerConnection>()
                .Send(
                    () =>
                        new(HttpMethod.Post, url)
                        {
                            Content = new ByteArrayContent(Encoding.UTF8.GetBytes(next.json))
                            {
                                Headers = { ContentType = new MediaTypeHeaderValue("application/json") },
                            },
                        },
                    TimeSpan.FromSeconds(LongestPostSeconds),
                    Lifetime
                );
            yield return Wait.Ended(posted);
            if (posted is not { IsCompletedSuccessfully: true, Result.Status: >= 200 and <= 299 })
            {
                yield return Wait.Seconds(RestSeconds);
                yield break;
            }
            _queue.Dequeue();
        }
    }

    public sealed class PendingCmd
    {
        public required string type,
            json;
    }

    sealed class AdvancedFloor
    {
        public int chapter,
            stageIndex,
            fromFloor,
            toFloor;
    }
}
