using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// How far the player came in the chapters of a mode, as the server last told it. This device keeps it for each
/// account, so that screens can show it at once, also without a line.
/// </summary>
abstract class ToldChapters<T>
    where T : class
{
    readonly ReadCache<T?> _told;

    protected ToldChapters() => _told = new(TimeSpan.MaxValue) { TakeOver = Keep };

    /// <summary>The server has told the progress of a chapter.</summary>
    public event Action? Changed;

    /// <summary>Null for a chapter of which the server has never told anything.</summary>
    public T? Find(string id) =>
        _told.Last(id)
        ?? (StoredJson.Read<T>(KeyOf(AuthRuntimeContext.Uid, id)) is { } kept && IdOf(kept) == id ? kept : null);

    /// <summary>Asks the server, unless it has told the progress before and nothing has changed since.</summary>
    /// <param name="isForced">Asks in any case.</param>
    /// <returns>False when it hasn't told it since the start of the game.</returns>
    public async Task<bool> Read(string id, bool isForced = false)
    {
        await _told.GetAsync(id, () => Ask(id), isForced, CancellationToken.None);
        return _told.Last(id) is not null;
    }

    /// <summary>Takes over what came with the answer to a claim.</summary>
    public void Take(T progress) => _told.Update(progress, IdOf(progress));

    protected abstract Task<T?> Ask(string id);

    protected abstract string IdOf(T progress);

    /// <summary>Where this device keeps it.</summary>
    protected abstract string KeyOf(string uid, string id);

    void Keep(T? told)
    {
        if (told is not null && AuthRuntimeContext.Uid is { Length: > 0 } uid)
            StoredJson.Write(KeyOf(uid, IdOf(told)), told);
        Changed.Tell("modes");
    }
}
