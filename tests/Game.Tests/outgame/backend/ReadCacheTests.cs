/*
 * Tests how `ReadCache` shares, keeps and drops answers. Each question the cache asks lands in
 * `_asked` as an open task, numbered from 0, and stays open until the test completes it with
 * `Answer` or fails it. So the test decides what happens while a question is pending, and the
 * length of `_asked` shows how often the cache has really asked. Time passes only when `_driver`
 * runs.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class ReadCacheTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly List<TaskCompletionSource<string>> _asked = [];

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_answer_serves_all_who_ask_until_it_is_old()
    {
        var cache = new ReadCache<string>(TimeSpan.FromSeconds(60));
        Task<string>[] both = [Read(cache), Read(cache)];
        Answer(0, "a");
        Assert.Equal(["a", "a"], both.Select(Done));
        // After 59 seconds the answer still serves; at 60.1 it is too old, and the next reader
        // causes question 1.
        _driver.Run(59);
        Assert.Equal("a", Done(Read(cache)));
        _driver.Run(1.1f);
        Task<string> later = Read(cache);
        Answer(1, "b");
        Assert.Equal("b", Done(later));

        // The forced reader asks again although "b" is fresh. The other one joins that pending
        // question instead of being given "b", so there are three questions in all.
        Task<string> forced = Read(cache, isForced: true),
            joined = Read(cache);
        Answer(2, "c");
        Assert.Equal("c", Done(forced));
        Assert.Equal("c", Done(joined));
        Assert.Equal(3, _asked.Count);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(60)]
    public void An_answer_that_was_overtaken_is_never_kept(int seconds)
    {
        var cache = new ReadCache<string>(TimeSpan.FromSeconds(seconds));
        Task<string> reader = Read(cache);
        // Answer 0 now comes too late: the reader isn't given "old", and the cache asks again for
        // it. `Update` overtakes question 1 in the same way, and the reader gets the updated
        // value.
        cache.Invalidate();
        Answer(0, "old");
        Assert.False(reader.IsCompleted);
        cache.Update("changed");
        Answer(1, "old too");
        Assert.Equal("changed", Done(reader));
        Task<string> next = Read(cache);
        // With 0 seconds even the updated value isn't kept, so the next reader causes a third
        // question.
        Assert.Equal(seconds == 0 ? 3 : 2, _asked.Count);
        if (seconds > 0)
            Assert.Equal("changed", Done(next));
    }

    [Fact]
    public void A_failure_reaches_only_those_who_waited_for_it()
    {
        var cache = new ReadCache<string>(TimeSpan.FromSeconds(60));
        Task<string> first = Read(cache);
        _asked[0].SetException(new BackendCallException("f", 0, "away"));
        _driver.Step();
        Assert.True(first.IsFaulted);
        // The failure isn't kept, so this reader causes a new question.
        Task<string> second = Read(cache);
        Answer(1, "a");
        Assert.Equal("a", Done(second));
    }

    [Fact]
    public void A_refusal_is_heard_once_and_changes_nothing_that_is_known()
    {
        // An answer that fails this test goes to its reader but isn't stored. That is why the
        // second reader asks again, and why `Update("refused")` leaves "a" in place.
        var cache = new ReadCache<string>(TimeSpan.FromSeconds(60), static answer => answer != "refused");
        Task<string> first = Read(cache);
        Answer(0, "refused");
        Task<string> second = Read(cache);
        Answer(1, "a");
        cache.Update("refused");
        Assert.Equal(("refused", "a", "a"), (Done(first), Done(second), Done(Read(cache))));
    }

    [Fact]
    public void Each_key_and_each_day_has_its_own_answer()
    {
        // Two days, so that the jump of one day below can't make the answer too old by its age.
        // Only the change of day can.
        var cache = new ReadCache<string>(TimeSpan.FromDays(2));
        Task<string> live = Read("live"),
            developers = Read("dev");
        Answer(0, "a");
        Answer(1, "b");
        Assert.Equal(("a", "b", "b"), (Done(live), Done(developers), Done(Read("dev"))));
        DailyResetPolicy.ApplyServerHeaders(
            "1:0",
            $"{DailyResetPolicy.NowUtcMs + DailyResetPolicy.DayMs}",
            BackendEndpoints.Url("any")
        );
        Assert.False(Read("dev").IsCompleted);

        Task<string> Read(string key) => cache.GetAsync(key, Ask, false, TestContext.Current.CancellationToken);
    }

    [Fact]
    public void What_is_old_can_be_seen_until_something_newer_is_known()
    {
        List<string> taken = [];
        // The lifetime comes from the answer itself: "old" has three letters and is fresh for 3
        // seconds, so 3.1 are enough.
        var cache = new ReadCache<string>(static answer => TimeSpan.FromSeconds(answer.Length))
        {
            TakeOver = taken.Add,
        };
        Task<string>[] both = [Read(cache), Read(cache)];
        Answer(0, "old");
        Assert.Equal(["old", "old"], both.Select(Done));
        Assert.Equal("old", cache.Fresh());
        _driver.Run(3.1f);
        Assert.Equal((null, "old"), (cache.Fresh(), cache.Last()));
        // A failed refresh takes nothing away; `Last` still gives the old answer.
        Task<string> lost = Read(cache, isForced: true);
        _asked[1].SetException(new BackendCallException("f", 0, "away"));
        _driver.Step();
        Assert.Equal((true, "old"), (lost.IsFaulted, cache.Last()));
        cache.Update("new");
        Assert.Equal("new", cache.Fresh());
        // `Expire` only ends the freshness, while `Invalidate` also drops what `Last` gives.
        cache.Expire();
        Assert.Equal((null, "new"), (cache.Fresh(), cache.Last()));
        cache.Invalidate();
        Assert.Null(cache.Last());
        // Each accepted answer is taken over once, though two readers waited for "old". The
        // failure and the two resets add nothing.
        Assert.Equal(["old", "new"], taken);
    }

    [Fact]
    public void An_answer_reaches_no_other_account()
    {
        var cache = new ReadCache<string>(TimeSpan.FromSeconds(60));
        cache.Update("his");
        Task<string> late = Read(cache, isForced: true);
        // Cancels the reader of the former account and forgets its value. The next reader doesn't
        // join question 0 but causes question 1, so "his too" is neither stored nor handed to
        // anyone.
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Null(cache.Last());
        Task<string> next = Read(cache);
        Answer(0, "his too");
        Assert.Equal((true, null), (late.IsCanceled, cache.Last()));
        Answer(1, "hers");
        Assert.Equal(("hers", "hers"), (Done(next), cache.Last()));
    }

    [Fact]
    public void Who_gives_up_ends_the_question_for_nobody_else()
    {
        using var impatient = new CancellationTokenSource();
        var cache = new ReadCache<string>(TimeSpan.FromSeconds(60));
        // The first reader starts the question and the second joins it. Cancelling the first must
        // end only its own waiting, and the count of 1 shows that nothing was asked anew.
        Task<string> first = cache.GetAsync(Ask, forceRefresh: false, impatient.Token),
            second = Read(cache);
        impatient.Cancel();
        Assert.True(first.IsCanceled);
        Answer(0, "a");
        Assert.Equal(("a", 1), (Done(second), _asked.Count));
    }

    Task<string> Read(ReadCache<string> cache, bool isForced = false) =>
        cache.GetAsync(Ask, isForced, TestContext.Current.CancellationToken);

    Task<string> Ask()
    {
        _asked.Add(new TaskCompletionSource<string>());
        return _asked[^1].Task;
    }

    /// <summary>
    /// The step lets the cache and its readers go on with the result; before it, `Done` could still
    /// give "".
    /// </summary>
    void Answer(int number, string text)
    {
        _asked[number].SetResult(text);
        _driver.Step();
    }

    /// <summary>
    /// A reader that is pending, failed or cancelled gives "", so a wrong state fails the
    /// comparison instead of blocking on `Result`.
    /// </summary>
    static string Done(Task<string> reader) => reader.IsCompletedSuccessfully ? reader.Result : "";
}
