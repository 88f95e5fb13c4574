using System.Security.Cryptography;
using System.Text;
using Engine;

/// <summary>
/// Stores the runs of one account that count for events. Writing goes on beside the game. A damaged file is set aside,
/// and a new one is begun.
/// </summary>
sealed class EventLedgerFile : IDisposable
{
    readonly DiskWriter _writer = new();
    SafeFile? _file;
    Task _newest = Task.CompletedTask;

    /// <exception cref="IOException">The file exists, but can't be read at the moment.</exception>
    public GenericEventRuntime.Ledger Read(string uid)
    {
        SafeFile file = new(
            Game.Of<IFiles>(),
            $"generic-event-runs-{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(uid)))}.json"
        );
        file.EnsureReadable();
        GenericEventRuntime.Ledger ledger = file.Read(text =>
            Game.Own<WireJson>().Read<GenericEventRuntime.Ledger>(text) is { } read
            && read.runs.TrueForAll(run => run.ownerUserId == uid && run.eventId.Length > 0 && run.runId.Length > 0)
                ? read
                : null
        ) ?? new();
        _file = file;
        return ledger;
    }

    /// <summary>Notes how the runs stand now. To make a text of them takes too long for a step of a fight.</summary>
    public void Write(GenericEventRuntime.Ledger ledger)
    {
        SafeFile file = _file!; // Only a ledger that was read is written.
        WireJson json = Game.Own<WireJson>();
        // What is settled doesn't change any more.
        GenericEventRuntime.Ledger now = new()
        {
            runs = ledger.runs.ConvertAll(static run => run.settled ? run : run.Copy()),
        };
        _newest = _writer.Enqueue(() => file.Write(json.Write(now)));
    }

    /// <summary>
    /// Waits for the last write. If it has failed, that is only logged, because the next one writes all runs again.
    /// </summary>
    public async Task Finish()
    {
        try
        {
            await _newest;
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[GenericEvent] ledger save failed: " + problem.Message);
        }
    }

    /// <summary>Waits for the disk, since the program may end together with the game.</summary>
    public void Dispose() => _writer.Finish();
}
