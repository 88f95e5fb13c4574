using System.Security.Cryptography;
using System.Text;
using Engine;

/// <summary>
/// Keeps the runs of one account on the disk, and writes beside the game. A damaged file is set aside, and a new one
/// begins.
/// </summary>
sealed class EventLedgerFile : IDisposable
{
    readonly DiskWriter _writer = new();
    SafeFile? _file;
    Task _newest = Task.CompletedTask;

    /// <exception cref="IOException">The file is there, and the disk doesn't give it just now.</exception>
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

    public void Write(GenericEventRuntime.Ledger ledger) =>
        _newest = _writer.Write(_file!, Game.Own<WireJson>().Write(ledger)); // Only a ledger that was read is written.

    /// <summary>
    /// Ends when the last write has ended. A failed one is no error, because the next write has all runs again.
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

    /// <summary>The program may end with the game.</summary>
    public void Dispose() => _writer.Finish();
}
