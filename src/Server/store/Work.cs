using System.Data.Common;
using System.Diagnostics;

namespace Server;

/// <summary>A change that a store was asked to make, and the task that waits for its result.</summary>
abstract class Work(IReadOnlyList<string> accounts, IReadOnlyList<string> expected)
{
    readonly long _asked = Stopwatch.GetTimestamp();

    public IReadOnlyList<string> Accounts => accounts;

    public IReadOnlyList<string> Expected => expected;

    public TimeSpan Waited => Stopwatch.GetElapsedTime(_asked);

    /// <summary>
    /// Does the work. Returns false if it failed, so that the store keeps the other changes of the same commit.
    /// </summary>
    public abstract bool Do(IReadOnlyList<IEntries> entries);

    public abstract void Tell(Exception? problem);
}

sealed class Work<T>(
    IReadOnlyList<string> accounts,
    Func<IReadOnlyList<IEntries>, T> work,
    IReadOnlyList<string> expected
) : Work(accounts, expected)
{
    readonly TaskCompletionSource<T> _answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
    T? _result;
    Exception? _failure;

    public Task<T> Answer => _answer.Task;

    public override bool Do(IReadOnlyList<IEntries> entries)
    {
        try
        {
            _result = work(entries);
        }
        catch (Exception failure)
        {
            _failure = failure;
        }
        return _failure is null;
    }

    public override void Tell(Exception? problem)
    {
        if ((_failure ?? problem) is { } failure)
            _answer.SetException(failure is DbException ? new StoreUnavailableException(failure) : failure);
        else
            _answer.SetResult(_result!); // Set, since the work didn't fail.
    }
}
