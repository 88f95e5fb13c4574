/*
 * Checks how RewardSyncCoalescer joins requests that arrive while a read is running. The
 * constructor gives it a fake run, which notes its account and silence and ends only when a test
 * completes it, and a way to ask for the current account. Tests dequeue runs in the order they
 * began, then call Settle so that the waiting tasks can go on.
 */
using Xunit;

/// <summary>After a gift the account is read anew. Many gifts at once must not read it many times.</summary>
public sealed class RewardSyncCoalescerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly Queue<TaskCompletionSource> _runs = new();
    readonly MailService.RewardSyncCoalescer _sync;
    readonly List<string> _begun = [];
    int _account = 1;

    public RewardSyncCoalescerTests() =>
        _sync = new(
            (silent, account) =>
            {
                _begun.Add($"{account}{(silent ? " silent" : "")}");
                _runs.Enqueue(new());
                return _runs.Last().Task;
            },
            () => _account
        );

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void All_who_ask_meanwhile_share_the_next_run()
    {
        Task<bool> first = _sync.RequestAsync(silent: true);
        // One of these three is not silent, so the run they share must not be silent either: "1"
        // and not "1 silent".
        Task<bool>[] later =
        [
            _sync.RequestAsync(silent: true),
            _sync.RequestAsync(silent: false),
            _sync.RequestAsync(silent: true),
        ];
        Assert.Equal(["1 silent"], _begun);
        // A run that fails has ended all the same.
        _runs.Dequeue().SetException(new InvalidOperationException("no line"));
        Settle();
        Assert.Equal((true, "1 silent, 1"), (Granted(first), string.Join(", ", _begun)));
        Assert.DoesNotContain(later, static task => task.IsCompleted);
        // This comes after the second run began, so that run can't serve it. It gets a third,
        // still open at the end.
        Task<bool> last = _sync.RequestAsync(silent: true);
        _runs.Dequeue().SetResult();
        Settle();
        Assert.All(later, static task => Assert.True(Granted(task)));
        Assert.Equal((3, false), (_begun.Count, last.IsCompleted));
    }

    [Fact]
    public void Nobody_is_served_with_what_was_read_for_another_account()
    {
        _sync.RequestAsync(silent: true);
        Task<bool> late = _sync.RequestAsync(silent: true);
        // The new account's run begins at once, without waiting for the old one. The waiting
        // request of account 1 ends with false and gets no run, so only two begin.
        _account = 2;
        Task<bool> next = _sync.RequestAsync(silent: false);
        Assert.Equal(["1 silent", "2"], _begun);
        _runs.Dequeue().SetResult();
        _runs.Dequeue().SetResult();
        Settle();
        Assert.Equal((false, true, 2), (Granted(late), Granted(next), _begun.Count));
    }

    /// <summary>
    /// Throws for an open task, because reading its result would block the test.
    /// </summary>
    static bool Granted(Task<bool> asked) =>
        asked.IsCompleted ? asked.GetAwaiter().GetResult() : throw new InvalidOperationException("It still waits.");

    void Settle() => _driver.Run(0.05f);
}
