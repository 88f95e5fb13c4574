using Engine;
using OutGame.Auth;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Sends the items of the queue in their order, one after the other, and settles each by its answer.
/// <see cref="QueueCalls"/> knows how each kind is sent.
/// </summary>
public sealed class OutboundFlush
{
    const int MostTries = 10,
        SilenceMilliseconds = 30_000,
        AppCheckMilliseconds = 8000,
        LongestPauseMilliseconds = 60_000,
        MostSilences = 5;

    /// <summary>By the number of failures in a row. Place 0 is the shortest after a fault of the server.</summary>
    static readonly IReadOnlyList<int> _pauseMilliseconds = [1000, 2000, 4000, 8000, 30_000, LongestPauseMilliseconds];

    readonly OutboundQueue _queue = Game.Own<OutboundQueue>();
    readonly ServerConnection _connection = Game.Of<ServerConnection>();
    bool _isAskedAgain;
    QueueItem? _unanswered;
    long _answersBefore;
    int _silences;
    (string Uid, TimeSpan Until) _appCheck = ("", TimeSpan.Zero);

    public bool IsRunning { get; private set; }

    public bool IsPausedForAppCheck(string uid) =>
        uid == _appCheck.Uid && Game.Current.Clock.SinceStart < _appCheck.Until;

    /// <summary>
    /// True also for an item that would have to wait longer than the longest pause: then the device's clock was set
    /// back.
    /// </summary>
    public static bool IsDue(QueueItem item) =>
        item.nextAttemptUnixMs - NowUnixMs() is <= 0 or > LongestPauseMilliseconds;

    public bool HasDue(string uid) => !IsRunning && !_queue.IsEmpty && Choose(uid).Count > 0;

    public async Task Run(string? uid, CancellationToken ct)
    {
        _isAskedAgain = true;
        if (IsRunning)
            return;
        IsRunning = true;
        try
        {
            while (_isAskedAgain && !ct.IsCancellationRequested)
            {
                _isAskedAgain = false;
                await _queue.PersistNew().WaitAsync(ct);
                await Send(Choose(uid), ct);
            }
        }
        finally
        {
            IsRunning = false;
        }
    }

    /// <summary>
    /// The items that can be sent now. A payment with satiety that can't be sent holds back all behind it, since a run
    /// stands on it.
    /// </summary>
    List<QueueItem> Choose(string? uid)
    {
        var ready = new List<QueueItem>();
        if (string.IsNullOrEmpty(uid) || IsPausedForAppCheck(uid) || IsLineCut(uid))
            return ready;
        bool isClearUntold = false;
        foreach (QueueItem item in _queue.Kept)
        {
            if (item.uid != uid || item.retrySuspended)
                continue;
            // A payment waits for the clear before it: until the server counts that, the next stage is locked.
            if (item.type == QueueItemType.WalletSpendSatiety && isClearUntold)
                break;
            isClearUntold |= item.type == QueueItemType.RunConfirmClear;
            if (item == _unanswered || IsDue(item))
                ready.Add(item);
            else if (item.type == QueueItemType.WalletSpendSatiety)
                break;
        }
        return ready;
    }

    /// <summary>
    /// True while an item without a reply waits for its next try, unless the server has answered another request since.
    /// </summary>
    bool IsLineCut(string uid) =>
        _unanswered is { } item
        && item.uid == uid
        && _queue.Has(item)
        && !IsDue(item)
        && _connection.Answers == _answersBefore;

    async Task Send(List<QueueItem> ready, CancellationToken ct)
    {
        foreach (QueueItem item in ready)
        {
            if (ct.IsCancellationRequested)
                return;
            // The item was taken back, or another answer has settled it.
            if (!_queue.Has(item))
                continue;
            ExecuteResult result = await QueueCalls.Send(item, ct);
            bool isGivenUp = Settle(item, result);
            if (isGivenUp && result == ExecuteResult.Rejected && item.type == QueueItemType.WalletSpendSatiety)
                await RunPayment.TakeBack(item);
            else if (isGivenUp)
                await RefusedCalls.Settle(item);
            // The payment of the next run has waited for this clear.
            if (item.type == QueueItemType.RunConfirmClear && !_queue.Has(item))
                _isAskedAgain = true;
            bool isLineCut = result == ExecuteResult.NoReply && !CountSilence(item);
            bool isRunUnpaid = result != ExecuteResult.Success && item.type == QueueItemType.WalletSpendSatiety;
            if (isLineCut || isRunUnpaid || result is ExecuteResult.Deferred or ExecuteResult.AppCheckDeferred)
                return;
        }
    }

    /// <returns>True when it will never be sent again.</returns>
    bool Settle(QueueItem item, ExecuteResult result)
    {
        switch (result)
        {
            case ExecuteResult.Success:
                _queue.Remove(one => one == item);
                return false;
            case ExecuteResult.Deferred:
                return false;
            case ExecuteResult.AppCheckDeferred:
                _appCheck = (item.uid, Game.Current.Clock.SinceStart + TimeSpan.FromMilliseconds(AppCheckMilliseconds));
                return Wait(item, AppCheckMilliseconds);
            // The item itself hasn't failed, so its failures don't grow.
            case ExecuteResult.NoReply or ExecuteResult.NotSent:
                return Wait(item, SilenceMilliseconds);
            // The fault isn't the item's, so it is never given up. The longer it has waited, the longer the next pause.
            case ExecuteResult.Failed:
                long half = (NowUnixMs() - item.createdAtUnixMs) / 2;
                return Wait(item, (int)Math.Clamp(half, _pauseMilliseconds[0], LongestPauseMilliseconds));
            case ExecuteResult.RetainedRejection:
                item.retrySuspended = true;
                _queue.Update(item);
                Log.Warning($"[queue] {item.type} was refused ({item.lastError}) and is kept");
                return false;
            case ExecuteResult.Rejected or ExecuteResult.DeadLetter:
                return GiveUp(item, "the server refuses it for good");
        }
        item.retryCount = Math.Min(item.retryCount + 1, MostTries);
        return item.retryCount == MostTries && !IsKeptForEver(item.type)
            ? GiveUp(item, $"it failed {MostTries} times")
            : Wait(item, _pauseMilliseconds[Math.Min(item.retryCount, _pauseMilliseconds.Count - 1)]);
    }

    static bool IsKeptForEver(QueueItemType type) =>
        type
            is QueueItemType.WalletSpendSatiety
                or QueueItemType.StoneAdd
                or QueueItemType.HeroDictionaryClaim
                or QueueItemType.BorderBlockadeSubmitRun;

    bool Wait(QueueItem item, int milliseconds)
    {
        item.nextAttemptUnixMs = NowUnixMs() + milliseconds;
        _queue.Update(item);
        Log.Warning(
            $"[queue] {item.type} {ShortKey(item.idempotencyKey)} waits {milliseconds} ms, after {item.retryCount} "
                + "failures"
        );
        return false;
    }

    bool GiveUp(QueueItem item, string why)
    {
        string message = $"[queue] {item.type} {ShortKey(item.idempotencyKey)} can't be delivered: {why}";
        // An item that was taken back while it was on its way is no loss.
        if (_queue.Has(item))
            Log.Error(message);
        else
            Log.Info(message);
        _queue.GiveUp(item);
        return true;
    }

    /// <summary>
    /// A request that never gets a reply, while others do, must not keep them all from the server. Since any request
    /// can stay without a reply now and then, it takes several times in a row.
    /// </summary>
    /// <returns>Whether only this item gets no reply, so that the next ones may be sent.</returns>
    bool CountSilence(QueueItem item)
    {
        _silences = item == _unanswered && _connection.Answers > _answersBefore ? _silences + 1 : 0;
        _unanswered = item;
        _answersBefore = _connection.Answers;
        if (_silences < MostSilences)
            return false;
        _unanswered = null;
        return true;
    }
}
