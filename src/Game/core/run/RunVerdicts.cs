/// <summary>Hands the server's verdict on a run to whoever waits for it.</summary>
public sealed class RunVerdicts
{
    readonly Dictionary<string, TaskCompletionSource<RunVerdict>> _awaited = [];

    /// <summary>
    /// The run whose result waits under a cover for the server's word. A victory that the server refuses isn't shown
    /// then. Other victories were read already, so the server is asked to let them count.
    /// </summary>
    public string? UnderCover { get; set; }

    /// <summary>Called before the server is asked, so that no answer can be missed.</summary>
    public Task<RunVerdict> Await(string runId) => (_awaited[runId] = new()).Task;

    public void Tell(string runId, RunVerdict verdict)
    {
        if (_awaited.Remove(runId, out TaskCompletionSource<RunVerdict>? waiting))
            waiting.SetResult(verdict);
    }
}
