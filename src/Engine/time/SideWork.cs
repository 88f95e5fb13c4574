namespace Engine;

/// <summary>
/// Work that takes longer than a step may: other threads do it, and the game goes on until the result is there.
/// </summary>
public sealed class SideWork
{
    Task _all = Task.CompletedTask;

    public static Task<T> Run<T>(Func<T> work)
    {
        var done = new TaskCompletionSource<T>();
        SideWork side = Game.Own<SideWork>();
        side._all = Task.WhenAll(
            side._all,
            Task.Run(() =>
            {
                try
                {
                    done.SetResult(work());
                }
                catch (Exception problem)
                {
                    done.SetException(problem);
                }
            })
        );
        return done.Task;
    }

    /// <summary>
    /// Waits until all work is done and the game has its results, for tests that step a game faster than time passes.
    /// </summary>
    public void Finish() => _all.Wait();
}
