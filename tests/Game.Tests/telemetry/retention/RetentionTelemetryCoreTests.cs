/*
 * Drives RetentionTelemetryCore directly, with a list as sink, a store in memory and a clock and
 * session id that are plain fields. Most tests bind an owner first, because before that only a few
 * kinds of events pass. Binding tells a visit of its own, which counts among the numbers and
 * places of the session, so expected ids and totals include it. Results are read from the outcome
 * that is returned, the events in the list and the counters of the core.
 */
using OutGame.Analytics;
using Xunit;

/// <summary>The rules by which things are told, without a game.</summary>
public sealed class RetentionTelemetryCoreTests
{
    /// <summary>
    /// Times are in milliseconds. Starting at day 100 leaves room to create accounts in the past or
    /// set the clock back without going below zero.
    /// </summary>
    const long Day = 86_400_000,
        Start = 100 * Day;

    readonly List<ToldEvent> _told = [];
    readonly List<string> _warnings = [];
    readonly InMemoryRetentionTelemetryStore _store = new();
    readonly RetentionTelemetryCore _core;
    /// <summary>
    /// The core gets this and the time through functions, so assigning a field takes effect with
    /// the next event.
    /// </summary>
    string _session = "s1";
    long _now = Start;
    bool _isSinkBroken;

    public RetentionTelemetryCoreTests() =>
        _core = new(
            () => _session,
            () => _now,
            () => _now,
            (name, parameters) =>
            {
                if (_isSinkBroken)
                    throw new IOException();
                _told.Add(new(name, parameters));
            },
            _store,
            _warnings.Add
        );

    [Fact]
    public void Numbers_have_no_gaps_and_each_session_begins_anew()
    {
        _core.BindOwner("ann", Start);
        Assert.Equal(RtEmitOutcome.Sent, _core.Emit(RtEvent.State, new RtPayload().Add("stage_key", "a"), "once"));
        Assert.Equal(RtEmitOutcome.Duplicate, _core.Emit(RtEvent.State, null, "once"));
        Assert.Equal(RtEmitOutcome.Invalid, _core.Emit("rt_other", null, null));
        Assert.Equal(RtEmitOutcome.Sent, _core.Emit(RtEvent.State, null, null));
        // The first number belongs to the visit told by binding. The duplicate and the unknown
        // event took none, or there would be a gap.
        Assert.Equal(["s1-e1", "s1-e2", "s1-e3"], _told.Select(static one => one["event_id"]));
        // A new session starts again at 1 and also forgets used keys, so "once" is accepted a
        // second time.
        _session = "s2";
        Assert.Equal(RtEmitOutcome.Sent, _core.Emit(RtEvent.State, null, "once"));
        Assert.Equal("s2-e1", _told[^1]["event_id"]);
        // Its key is used up before anybody knows that the sink has failed.
        _isSinkBroken = true;
        Assert.Equal(RtEmitOutcome.Unavailable, _core.Emit(RtEvent.State, null, "lost"));
        _isSinkBroken = false;
        // A caller cannot send a lost event again under the same key in this session.
        Assert.Equal(RtEmitOutcome.Duplicate, _core.Emit(RtEvent.State, null, "lost"));
    }

    /// <summary>
    /// Names of common parameters are refused, and so is a name of 41 characters. Nine parameters
    /// pass and ten do not.
    /// </summary>
    [Theory]
    [InlineData("session_id", 1, RtEmitOutcome.Invalid)]
    [InlineData("uid", 1, RtEmitOutcome.Invalid)]
    [InlineData("a_name_that_is_forty_one_characters_long_", 1, RtEmitOutcome.Invalid)]
    [InlineData("own", 9, RtEmitOutcome.Sent)]
    [InlineData("own", 10, RtEmitOutcome.Invalid)]
    public void An_event_with_wrong_parameters_is_refused(string name, int count, RtEmitOutcome outcome)
    {
        _core.BindOwner("ann", Start);
        var payload = new RtPayload();
        // Later names get their index, as in "own", "own1", "own2", so that only the count or the
        // first name can be wrong.
        for (int i = 0; i < count; i++)
            payload.Add(i == 0 ? name : name + i, i);
        Assert.Equal(outcome, _core.Emit(RtEvent.State, payload, null));
        Assert.Equal(outcome == RtEmitOutcome.Invalid ? 1 : 0, _warnings.Count);
    }

    [Fact]
    public void The_last_places_of_a_session_are_kept_for_visits_which_tell_what_was_lost()
    {
        // If 100 events were allowed and 10 reserved, there would be 90 places. The visit takes
        // one, 89 of the 100 events asked for below are sent, and 11 are lost.
        const int Asked = RetentionTelemetryCore.MaxEventsPerSession,
            Places = Asked - RetentionTelemetryCore.ReservedSummaryEvents,
            // The visit that tells of the account takes one of them.
            Lost = Asked - (Places - 1);
        _core.BindOwner("ann", Start);
        for (int i = 0; i < Asked; i++)
            _core.Emit(RtEvent.State, null, null);
        Assert.Equal((Places, Lost), (_core.SentCount, _core.DroppedByEvent[RtEvent.State]));
        // Going to the background tells a visit from the reserved places. It carries the number of
        // lost events, and the count since the last visit returns to zero.
        _core.OnBackground();
        Assert.Equal(($"{Lost}", 0), (_told[^1]["dropped_count"], _core.DroppedSinceVisit));
    }

    /// <summary>
    /// An account 3 days old is followed from its creation, one of 5 or 10 days from when it was
    /// first bound. Days 0 to 3 after that moment are told, day 4 is not, and neither is a clock 4
    /// days before it.
    /// </summary>
    [Theory]
    [InlineData(0, 3, "account_created", true)]
    [InlineData(0, 5, "instrumentation_start", true)]
    [InlineData(3, 3, "account_created", true)]
    [InlineData(4, 3, "account_created", false)]
    [InlineData(-4, 3, "account_created", false)]
    [InlineData(4, 10, "instrumentation_start", false)]
    public void An_account_is_followed_for_four_days(int daysLater, int ageInDays, string basis, bool isTold)
    {
        long created = Start - ageInDays * Day;
        _core.BindOwner("ann", created);
        Assert.Equal(basis, _core.CohortBasis);
        // Days are counted from the moment the basis names. With an age of 3 and 4 days later, the
        // clock stands one day after Start, because creation was three days before it.
        _now = basis == "account_created" ? created + daysLater * Day : Start + daysLater * Day;
        Assert.Equal(isTold ? RtEmitOutcome.Sent : RtEmitOutcome.Gated, _core.Emit(RtEvent.State, null, null));
    }

    [Fact]
    public void An_account_that_comes_back_on_the_fifth_day_is_followed_again()
    {
        _core.BindOwner("ann", Start);
        _now += 5 * Day;
        Assert.Equal(RtEmitOutcome.Gated, _core.Emit(RtEvent.State, null, null));
        // Time alone does not reopen the window. Binding anew does, and it moves the stored anchor
        // to the present.
        _core.ClearOwner();
        _core.BindOwner("ann", Start);
        Assert.Equal(RtEmitOutcome.Sent, _core.Emit(RtEvent.State, null, null));
        Assert.True(_store.TryGetAnchorMs("ann", out long anchor));
        Assert.Equal(_now, anchor);
    }

    [Fact]
    public void Each_account_gets_its_own_last_visit_and_an_action_stays_with_whom_it_began()
    {
        _core.BindOwner("ann", Start);
        RtOp op = _core.BeginAction(RtAction.Equip, "ring", null);
        RtWait wait = _core.BeginWait(RtAction.Summon, RtSurface.Summon, op.OpId, 0);
        // Binding another account first tells a closing visit for the old one, then an opening
        // visit for the new one.
        _core.BindOwner("bob", Start);
        Assert.Equal(
            ["ann owner_cleared", "bob owner_bound"],
            _told.TakeLast(2).Select(static one => $"{one["uid"]} {one["phase"]}")
        );
        // The action and the wait keep the owner and owner number they began with, so both are
        // told as Ann's though Bob is bound.
        _core.EmitAction(op, RtActionPhase.Confirmed, "ok", null, RtAuthority.ServerSnapshot, null);
        _core.EndWait(wait, RtWaitResult.Success, null);
        Assert.Equal(["ann 1", "ann 1"], _told.TakeLast(2).Select(static one => $"{one["uid"]} {one["owner_seq"]}"));
        Assert.Equal(
            RtEmitOutcome.Duplicate,
            _core.EmitAction(op, RtActionPhase.Confirmed, "ok", null, RtAuthority.ServerSnapshot, null)
        );
        // A wait ends once. A different result does not make a second end acceptable.
        Assert.Equal(RtEmitOutcome.Duplicate, _core.EndWait(wait, RtWaitResult.Fail, null));
    }

    [Fact]
    public void Before_anybody_is_known_only_visits_and_waits_are_told()
    {
        _core.OnColdStart(RtSurface.Title);
        // This wait begins without an owner and keeps it so: its end has no uid, even though Ann
        // is bound by then.
        RtWait wait = _core.BeginWait(RtAction.Login, RtSurface.Login, null, 1);
        Assert.Equal(
            RtEmitOutcome.Gated,
            _core.EmitContent(RtContent.Mail, RtContentPhase.Opened, null, null, null, null, null, null, RtDedup.None)
        );
        // Binding accounts for the second visit in the expected list. The refused mail event left
        // no trace there.
        _core.BindOwner("ann", Start);
        _core.EndWait(wait, RtWaitResult.Success, null);
        Assert.Equal(["rt_visit", "rt_wait", "rt_visit", "rt_wait"], _told.Select(static one => one.Name));
        Assert.Null(_told[^1]["uid"]);
    }

    /// <summary>Only newcomers are followed, and a device that is no longer new rarely has one.</summary>
    [Fact]
    public void On_an_old_device_not_even_visits_are_told_before_somebody_is_known()
    {
        _core.BindOwner("ann", Start);
        _now += 10 * Day;
        // Without this hint a visit would pass even with nobody bound, as the cold start in the
        // test above does.
        _store.SetInstallWindowHint(false);
        _core.ClearOwner();
        Assert.Equal(RtEmitOutcome.Gated, _core.Emit(RtEvent.Visit, null, null));
    }

    [Fact]
    public void A_visit_outlives_an_ad()
    {
        _core.BindOwner("ann", Start);
        _core.OnColdStart(RtSurface.Title);
        string visit = _core.CurrentVisitId;
        _core.BeginExternalFlow();
        _core.OnBackground();
        // The flow ends before the game is back in front, yet the return still belongs to it: the
        // visit keeps its id and both events say "1".
        _core.EndExternalFlow();
        Assert.False(_core.OnForeground());
        Assert.Equal(visit, _core.CurrentVisitId);
        Assert.Equal(["1", "1"], _told.TakeLast(2).Select(static one => one["external_flow"]));
        _core.OnBackground();
        // True means that a new visit began. The next call returns false, because no background
        // came between.
        Assert.True(_core.OnForeground());
        Assert.NotEqual(visit, _core.CurrentVisitId);
        Assert.False(_core.OnForeground());
    }

    [Fact]
    public void A_run_ends_once_and_the_first_end_counts()
    {
        _core.BindOwner("ann", Start);
        Assert.Equal(RtEmitOutcome.Sent, Run(RtRunPhase.Start));
        Assert.Equal(RtEmitOutcome.Duplicate, Run(RtRunPhase.Start));
        Assert.Equal(RtEmitOutcome.Sent, Run(RtRunPhase.Death));
        // Death and giving up are both ends of the same run, so the second is a duplicate although
        // its phase is new.
        Assert.Equal(RtEmitOutcome.Duplicate, Run(RtRunPhase.Abandon));

        RtEmitOutcome Run(string phase) =>
            _core.EmitRun("r1", phase, "main_001:normal:0", 3, null, null, null, null, RtAuthority.ClientObserved);
    }

    [Fact]
    public void Of_what_is_worn_only_changes_are_told()
    {
        _core.BindOwner("ann", Start);
        // The better ring differs from the first in a single number, 4 instead of 3, which is
        // enough to count as a change.
        RtLoadoutSlot ring = new(RtItemKind.Equipment, "ring", "7", "rare", 3, 1, true),
            better = new(RtItemKind.Equipment, "ring", "7", "rare", 4, 1, true),
            bare = new(RtItemKind.Equipment, "necklace", null, null, 0, null, false);
        // The result is the number of slots told: both at first, none when nothing changed, then
        // only the ring.
        Assert.Equal(2, _core.EmitLoadout("s", [ring, bare], RtAuthority.ClientObserved));
        Assert.Equal(0, _core.EmitLoadout("s", [ring, bare], RtAuthority.ClientObserved));
        Assert.Equal(1, _core.EmitLoadout("s", [better, bare], RtAuthority.ClientObserved));
    }

    [Fact]
    public void Of_very_many_worn_things_only_the_first_are_told()
    {
        const int Most = RetentionTelemetryCore.MaxLoadoutSlotsPerSnapshot;
        _core.BindOwner("ann", Start);
        // The slots all have different names, so it is the limit and not the check for changes
        // that leaves out the last four.
        Assert.Equal(
            Most,
            _core.EmitLoadout(
                "s",
                [
                    .. Enumerable
                        .Range(0, Most + 4)
                        .Select(static place => new RtLoadoutSlot(
                            RtItemKind.Stone,
                            $"stone_{place}",
                            null,
                            null,
                            null,
                            null,
                            false
                        )),
                ],
                RtAuthority.ClientObserved
            )
        );
    }

    [Fact]
    public void Only_the_newest_actions_wait_for_an_answer()
    {
        const int Most = RetentionTelemetryCore.MaxRegisteredOpKeys;
        RtOp op = _core.BeginAction(RtAction.AstraUpgrade, "hp", null);
        // One key more than fits pushes out the oldest, "0". Taking "1" removes it as well, which
        // leaves one less than the limit.
        for (int i = 0; i < Most + 1; i++)
            _core.RegisterOpKey($"{i}", op);
        Assert.False(_core.TryTakeOpByKey("0", out _));
        Assert.True(_core.TryTakeOpByKey("1", out _));
        Assert.False(_core.TryTakeOpByKey("1", out _));
        Assert.Equal(Most - 1, _core.RegisteredOpKeyCount);
    }

    /// <summary>
    /// The threshold itself is still "ok", and one millisecond beyond it is "skew" in either
    /// direction.
    /// </summary>
    [Theory]
    [InlineData(0, "unknown")]
    [InlineData(RetentionTelemetryCore.ClockSkewThresholdMs, "ok")]
    [InlineData(RetentionTelemetryCore.ClockSkewThresholdMs + 1, "skew")]
    [InlineData(-RetentionTelemetryCore.ClockSkewThresholdMs - 1, "skew")]
    public void A_clock_that_is_wrong_is_told(long ahead, string status)
    {
        // For the case 0 the server time itself is 0, which counts as not known. It does not stand
        // for two clocks that agree.
        _core.ObserveServerClock(ahead == 0 ? 0 : _now - ahead);
        Assert.Equal(status, _core.ClockStatus);
    }

    /// <summary>
    /// Words are compared with their case, so "Camp" is unknown. A field without a list lets its
    /// value through, and null becomes empty text.
    /// </summary>
    [Theory]
    [InlineData("surface", "camp", "camp")]
    [InlineData("surface", "Camp", "unknown")]
    [InlineData("surface", "", "unknown")]
    [InlineData("no_such_list", "anything", "anything")]
    [InlineData("no_such_list", null, "")]
    public void Other_words_than_those_of_the_list_become_unknown(string field, string? value, string sent) =>
        Assert.Equal(sent, RtAllowlist.Coerce(field, value));

    [Fact]
    public void Each_word_is_in_the_list_of_its_kind()
    {
        // Reflection finds the word lists by their All property, so a new one in this namespace is
        // checked without a change here.
        Type[] kinds =
        [
            .. typeof(RtAction)
                .Assembly.GetTypes()
                .Where(static type =>
                    type.Namespace == typeof(RtAction).Namespace && type.GetProperty(nameof(RtAction.All)) is not null
                ),
        ];
        // Assert.All passes on an empty list, so this makes sure that the search found something.
        Assert.Contains(typeof(RtAction), kinds);
        // All has to hold the constants of its type, none missing or extra, in the order in which
        // reflection returns them.
        Assert.All(kinds, static words =>
            Assert.Equal(
                words
                    .GetFields()
                    .Where(static word => word.IsLiteral)
                    .Select(static word => word.GetRawConstantValue()),
                (IEnumerable<string>)words.GetProperty(nameof(RtAction.All)).GetValue(null)!
            )
        );
    }
}
