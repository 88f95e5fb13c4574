using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Brings what follows an awaited task back to the game that awaited it, in the order in which the tasks ended. Each
/// game has its own, so that an answer that comes after its end reaches nobody.
/// </summary>
sealed class TaskQueue : SynchronizationContext
{
    readonly ConcurrentQueue<(SendOrPostCallback, object?)> _waiting = new();
    volatile bool _isClosed;

    public override void Post(SendOrPostCallback then, object? state)
    {
        if (!_isClosed)
            _waiting.Enqueue((then, state));
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>Nothing runs from now on, neither what waits nor what still comes.</summary>
    internal void Close()
    {
        _isClosed = true;
        _waiting.Clear();
    }

    /// <summary>
    /// One turn: what is queued meanwhile waits for the next one, or a loop of short tasks would never end.
    /// </summary>
    internal void Run()
    {
        for (int left = _waiting.Count; left > 0; left--)
        {
            if (!_waiting.TryDequeue(out (SendOrPostCallback Then, object? State) next))
                return; // A continuation has closed the queue.
            try
            {
                next.Then(next.State);
            }
            catch (Exception problem)
            {
                Log.Error("[task] a continuation failed", problem);
            }
        }
    }
}
