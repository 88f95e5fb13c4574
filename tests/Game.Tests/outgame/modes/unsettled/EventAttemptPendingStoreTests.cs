/*
 * Checks how the entry to an event mode is noted, paid and given back, with keys counted on both
 * sides. Wish makes or finds an attempt, TryBeginV2Async pays for it, and Find shows what the
 * store has noted. Keys come back through TryRefundV2Async, through a new wish on other terms, or
 * at the next start of the game. The _game of each test starts with KeysAtFirst golden keys, and
 * the expected counts are worked out from there.
 */
using Engine;
using OutGame.Auth;
using Xunit;
using Store = EventAttemptPendingStore;

public sealed class EventAttemptPendingStoreTests : IDisposable
{
    const string Ghoul = nameof(GameModeType.GoldenGhoul);

    /// <summary>Every account begins with so many golden keys.</summary>
    const int KeysAtFirst = 3;

    readonly ModeGame _game = new();

    public EventAttemptPendingStoreTests() => _game.BeDeveloper();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_lost_answer_costs_nothing_and_the_second_try_is_the_same_entry()
    {
        Store.PendingEventAttempt first = Wish();
        // The server does its work but its answer gets lost, so the key is already taken when the
        // game is told to try again.
        _game.Driver.Server.LostAnswers = 1;
        Assert.Equal(
            Store.V2BeginDisposition.RetryRequired,
            _game.Driver.Ask(_ => Store.TryBeginV2Async(first)).disposition
        );
        // The same terms lead back to the waiting attempt. Its id must not change between the two
        // tries, or the second would be another entry.
        Assert.Equal(first.attemptId, Wish().attemptId);
        Assert.Equal(KeysAtFirst - 1, _game.GoldenKeys());
        _game.Driver.Server.IsDouble = true;
        Store.V2BeginAttemptResult paid = _game.Driver.Ask(_ => Store.TryBeginV2Async(Wish()));
        Assert.Equal(Store.V2BeginDisposition.Success, paid.disposition);
        // Still 3 - 1 = 2, so the second try has cost nothing more.
        Assert.Equal(KeysAtFirst - 1, paid.response.keyBalances.goldenKey);
        Store.PendingEventAttempt known = Store.Find(first.attemptId);
        Assert.False(known.beginPending);
        Assert.True(known.serverCharged);
        Assert.True(known.serverEntryAuthorized);
        Assert.Equal("goldenKey", known.entryCostType);
        Assert.Equal(1, known.entryCostAmount);
    }

    /// <summary>Once the game was closed, nobody would give the key back.</summary>
    [Fact]
    public void An_entry_that_the_disk_cannot_note_is_not_paid()
    {
        // Whatever still waits to be saved goes out first, so that the refusal below hits the note
        // of this entry.
        _game.Driver.FinishSaving();
        _game.Files.CallsLeft = 0;
        Assert.Equal(Store.V2BeginDisposition.RetryRequired, Begin());
        _game.Files.CallsLeft = int.MaxValue;
        // The refused write is expected here, so its errors are taken out of the log before the
        // second try.
        _game.Driver.Log.Errors.Clear();
        Assert.Equal(KeysAtFirst, _game.GoldenKeys());
        Assert.Equal(Store.V2BeginDisposition.Success, Begin());
        Assert.Equal(KeysAtFirst - 1, _game.GoldenKeys());

        Store.V2BeginDisposition Begin() => _game.Driver.Ask(_ => Store.TryBeginV2Async(Wish())).disposition;
    }

    [Fact]
    public void Who_changes_his_mind_gets_back_what_he_has_paid()
    {
        Store.PendingEventAttempt first = Wish(multiplier: 2);
        _game.Driver.Ask(_ => Store.TryBeginV2Async(first));
        // Another multiplier makes another attempt. The earlier one is refunded in the background,
        // which is why the next line has to wait for its note to vanish.
        Assert.NotEqual(first.attemptId, Wish().attemptId);
        _game.Driver.StepUntil(() => Store.Find(first.attemptId) is null, 10);
        Assert.Equal(KeysAtFirst, _game.GoldenKeys());
        Assert.Equal(KeysAtFirst, ModeGame.Save.Server.goldenKey);
    }

    [Fact]
    public void A_refund_without_a_line_is_asked_for_again()
    {
        Store.PendingEventAttempt paid = Wish();
        _game.Driver.Ask(_ => Store.TryBeginV2Async(paid));
        _game.Driver.Server.IsCut = true;
        // Without a connection the refund is not final. The note stays and remembers the request,
        // and RetryDeferredV2RefundsAsync finishes it later.
        Assert.False(_game.Driver.Ask(_ => Store.TryRefundV2Async(paid.attemptId, "give_up")).terminal);
        Assert.True(Store.Find(paid.attemptId)?.refundRequested);
        _game.Driver.Server.IsCut = false;
        _game.Driver.Ask(_ => Store.RetryDeferredV2RefundsAsync());
        Assert.Null(Store.Find(paid.attemptId));
        Assert.Equal(KeysAtFirst, _game.GoldenKeys());
        // Nothing is noted under this id any more, so the answer is final but no key is given back
        // a second time.
        Store.V2RefundAttemptResult again = _game.Driver.Ask(_ => Store.TryRefundV2Async(paid.attemptId, ""));
        Assert.True(again.terminal);
        Assert.False(again.refunded);
        Assert.Equal("NO_PENDING_ATTEMPT", again.error);
    }

    [Fact]
    public void Who_was_interrupted_finds_his_keys_at_the_next_start()
    {
        _game.Enter(GameModeType.GoldenGhoul, multiplier: 2);
        Assert.Equal(KeysAtFirst - 2, _game.GoldenKeys());
        // The mode was never finished, so the 2 keys paid for it must return and the player must
        // stand in the camp again.
        _game.Restart();
        _game.Driver.StepUntil(() => Store.Current is null, 20);
        Assert.Equal(KeysAtFirst, _game.GoldenKeys());
        Assert.Equal(GameModeType.Normal, ModeGame.Save.CurrentGameMode);
        Assert.Equal(GameManager.GameState.Camp, ModeGame.Run.CurrentState);
    }

    [Fact]
    public void Of_free_entries_the_won_ones_are_kept_longest()
    {
        // Marks evt:0 to evt:11 as won. That evt:3 is gone while evt:4 is there means that the
        // last eight are kept, 4 to 11.
        for (int i = 0; i < 12; i++)
            Store.MarkCleared(new Store.PendingEventAttempt { attemptId = $"evt:{i}", mode = "Sokoban" });
        Assert.Equal("evt:11", Store.Current?.attemptId);
        Assert.Null(Store.Find("evt:3"));
        Assert.Equal("evt:4", Store.Find("evt:4")?.attemptId);
        string free = Store.BeginNewAttempt("Sokoban", 0, 0, null, -1, entryViaDailyAdSlot: false);
        Assert.Equal((1, free), (Store.Find(free)?.level, Store.Current?.attemptId));
        Store.MarkResolved(free);
        Assert.Null(Store.Find(free));
    }

    [Fact]
    public void A_list_that_nobody_can_read_is_empty()
    {
        // Written past the store under the key of the signed-in account. Reading it must give
        // nothing instead of throwing.
        Game.Of<KeyValueStore>().SetText("event_attempt_pending:" + AuthRuntimeContext.Uid, "evt:0123");
        Assert.Null(Store.Current);
    }

    /// <summary>
    /// The multiplier is handed over twice, the second time as the cost, so an entry with
    /// multiplier 2 costs 2 golden keys.
    /// </summary>
    static Store.PendingEventAttempt Wish(int multiplier = 1) =>
        Store.GetOrCreateV2BeginIntent(Ghoul, 1, multiplier, "goldenKey", multiplier, entryViaDailyAdSlot: false);
}
