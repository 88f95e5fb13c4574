using System.Data.Common;
using System.Diagnostics;

namespace Server;

/// <summary>What a store has been asked to do, and whoever waits for it.</summary>
abstract class Work(IReadOnlyList<string> accounts, IReadOnlyList<string> expected)
{
    readonly long _asked = Stopwatch.GetTimestamp();

    public IReadOnlyList<string> Accounts => accounts;

    public IReadOnlyList<string> Expected => expected;

    public TimeSpan Waited => Stopwatch.GetElapsedTime(_asked);

    /// <summary>Does the work. False when it failed, which is no reason to lose what the others did.</summary>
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
            _answer.SetResult(_result!); // Work that didn't fail has a result.
    }
}
