using System.Security.Cryptography;
using System.Text;
using Engine;

/// <summary>
/// The runs of one account on the disk, written beside the game. A damaged file is set aside, and new runs begin a new
/// one.
/// </summary>
sealed class EventLedgerFile : IDisposable
{
    readonly DiskWriter _writer = new();
    SafeFile? _file;
    Task _newest = Task.CompletedTask;

    /// <exception cref="IOException">It is there, and the disk doesn't give it just now.</exception>
    public GenericEventRuntime.Ledger Read(string uid)
    {
        // This account may have played a moment ago.
        Dispose();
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

    public void Write(GenericEventRuntime.Ledger ledger)
    {
        if (_file is { } file)
            _newest = _writer.Write(file, Game.Own<WireJson>().Write(ledger));
    }

    /// <summary>
    /// Ends when the newest is on the disk. One that refuses it holds nobody up: the next write has all of it.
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
