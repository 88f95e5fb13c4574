namespace OutGame.Backend;

/// <summary>
/// Sends requests one after the other. Side by side, an older answer could arrive last and replace a newer one.
/// </summary>
public sealed class RequestTurns
{
    readonly SemaphoreSlim _turn = new(1, 1);

    /// <summary>
    /// Waits for all earlier requests. Must not be called from within the given one: it would wait for itself.
    /// </summary>
    public async Task<T> Take<T>(Func<Task<T>> ask)
    {
        await _turn.WaitAsync();
        try
        {
            return await ask();
        }
        finally
        {
            _turn.Release();
        }
    }

    /// <inheritdoc cref="Take{T}"/>
    public Task Take(Func<Task> ask) =>
        Take(async () =>
        {
            await ask();
            return true;
        });
}
