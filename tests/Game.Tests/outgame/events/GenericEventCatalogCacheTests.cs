/*
 * Checks how long a fetched list of events is kept and what makes the cache ask for a new one. The
 * cache gets its account and its time from two delegates that read _account and _now, so a test
 * moves either by setting the field. Get gives it a made-up answer with two events and counts the
 * fetches in _asked, which shows whether a list came from memory. Two tests call GetAsync
 * themselves, with an answer that they hold back until something has changed.
 */
using OutGame.Backend;
using Xunit;

public sealed class GenericEventCatalogCacheTests : IDisposable
{
    const long Hour = 3_600_000;

    /// <summary>In Korea, on the first day of 2026.</summary>
    const long Noon = 1_767_236_400_000;

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly GenericEventCatalogCache _cache;
    string _account = "a";
    long _now = Noon;
    int _asked;

    public GenericEventCatalogCacheTests() => _cache = new(() => _account, () => _now);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_list_lasts_as_long_as_day_and_account()
    {
        GenericEventResponse first = Get();
        // The caller empties the list he was given. The next Get still finds the moon, so the
        // cache must not hand out the list that it keeps.
        first.events.Clear();
        Assert.Equal(Noon, first.serverNowUtcMs);
        Assert.Equal("moon", Get().events[0].eventId);
        Assert.True(Get().events[0].active);
        Assert.Equal(1, _asked);
        // The moon event ends between two answers.
        _now += 2 * Hour;
        Assert.False(Get().events[0].active);
        Assert.False(Get().events[0].loginClaimable);
        Assert.Equal(1, _asked);
        // The minigame of the song event has new rewards every three hours.
        _now += Hour;
        Get();
        // It is now Noon + 13 h. Korean midnight was at Noon + 12 h and the reset in the second
        // answer at Noon + 6 h, so that list is out of date on both counts. The four fetches are
        // the first, the one at Noon + 3 h, this one and the one for account b.
        _now += 10 * Hour;
        Get();
        _account = "b";
        Get();
        Assert.Equal(4, _asked);
    }

    [Fact]
    public void What_a_claim_says_of_an_event_is_in_the_list()
    {
        // There is no list yet and the answer isn't ok; this has to pass without an exception.
        _cache.ApplyStatus(
            new()
            {
                status = new() { eventId = "moon", balance = 1 },
            }
        );
        Get();
        _cache.ApplyStatus(
            new()
            {
                ok = true,
                serverNowUtcMs = Noon,
                status = new() { eventId = "moon", balance = 7 },
            }
        );
        Assert.Equal((7, 1), (Get().events[0].balance, _asked));
        // The kept list has no event called new, so the status has no entry to go into and the
        // next Get must fetch again.
        _cache.ApplyStatus(
            new()
            {
                ok = true,
                serverNowUtcMs = Noon,
                status = new() { eventId = "new" },
            }
        );
        Get();
        Assert.Equal(2, _asked);
    }

    [Fact]
    public void An_answer_for_another_account_or_none_at_all_is_no_list()
    {
        Assert.Throws<InvalidOperationException>(() => Get(isOk: false));
        var late = new TaskCompletionSource<GenericEventResponse>();
        Assert.ThrowsAny<OperationCanceledException>(() =>
            _driver.Ask(ct =>
            {
                Task<GenericEventResponse> asked = _cache.GetAsync(() => late.Task, false, ct);
                // The account has to change after the request and before its answer. The answer
                // then belongs to a while the cache serves b, and the caller gets a cancellation
                // instead of a list.
                _account = "b";
                late.SetResult(new() { ok = true });
                return asked;
            })
        );
        Assert.True(Get().ok);
    }

    [Fact]
    public void Told_of_a_change_while_it_reads_it_reads_again()
    {
        var late = new TaskCompletionSource<GenericEventResponse>();
        GenericEventResponse told = _driver.Ask(ct =>
        {
            Task<GenericEventResponse> asked = _cache.GetAsync(
                () =>
                    ++_asked == 1
                        ? late.Task
                        : Task.FromResult(
                            new GenericEventResponse
                            {
                                ok = true,
                                serverNowUtcMs = Noon,
                                events = [new() { eventId = "new" }],
                            }
                        ),
                false,
                ct
            );
            // The first fetch is still open here, and its answer may be older than the change. So
            // the same call has to fetch a second time, and the answer with an event in it is the
            // second one.
            _cache.Invalidate();
            late.SetResult(new() { ok = true });
            return asked;
        });
        Assert.Equal((2, "new"), (_asked, told.events.Single().eventId));
    }

    /// <summary>
    /// An answer bears the time of its fetch. The minigame resets at the next full three hours: at
    /// Noon + 3 h for an answer made at Noon, at Noon + 15 h for one made at Noon + 13 h. The
    /// moon's end stays at Noon + 1 h whenever it is asked for.
    /// </summary>
    GenericEventResponse Get(bool isOk = true) =>
        _driver.Ask(ct =>
            _cache.GetAsync(
                () =>
                {
                    _asked++;
                    return Task.FromResult(
                        new GenericEventResponse
                        {
                            ok = isOk,
                            serverNowUtcMs = _now,
                            events =
                            [
                                new()
                                {
                                    eventId = "moon",
                                    active = true,
                                    loginClaimable = true,
                                    endsAtUtcMs = Noon + Hour,
                                },
                                new()
                                {
                                    eventId = "song",
                                    active = true,
                                    minigameEnabled = true,
                                    minigameResetsAtUtcMs = _now / (3 * Hour) * 3 * Hour + 3 * Hour,
                                },
                            ],
                        }
                    );
                },
                false,
                ct
            )
        );
}
